/** Manufacturer, model and operating system of this phone. */
export async function deviceInfo() {
  const { Device } = await import('@capacitor/device')
  return Device.getInfo()
}
