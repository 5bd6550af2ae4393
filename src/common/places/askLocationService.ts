import { isLocationOn, modal, openLocationSettings, toast, topPage } from '@/kit'

/** Whether the phone's location service is on. Otherwise offers to open its settings. */
export async function askLocationService() {
  const page = topPage()
  if (await isLocationOn()) return true
  if (await modal(page, { title: '提示', content: '请打开定位服务功能' })) await openLocationSettings()
  void toast('请打开手机的定位功能')
  return false
}
