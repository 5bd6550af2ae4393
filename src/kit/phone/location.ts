import { Capacitor } from '@capacitor/core'
import { simulatedPhone } from './simulated/phone'
import { isSimulated } from './simulated/standIn'

/** A position in GPS coordinates (WGS84). */
export interface Coordinates {
  latitude: number
  longitude: number
}

/** Whether the phone's location service is switched on. */
export async function isLocationOn() {
  if (!Capacitor.isNativePlatform()) return !isSimulated() || simulatedPhone().location
  try {
    const { Geolocation } = await import('@capacitor/geolocation')
    await Geolocation.checkPermissions()
    return true
  } catch {
    return false
  }
}

const wanted = { enableHighAccuracy: true, timeout: 8000 }
/** The plugin's error code for a refused permission. */
const refused = 'OS-PLUG-GLOC-0003'

/** Fallback for phones without Google's services, which are common in China and which the plugin needs. */
function askWebView(failure: { code?: string }) {
  if (!Capacitor.isNativePlatform() || failure.code === refused) throw failure
  return new Promise<GeolocationPosition>((done, fail) =>
    navigator.geolocation.getCurrentPosition(done, fail, wanted),
  )
}

/** The phone's position, or undefined when it is unknown. */
export async function getLocation(): Promise<Coordinates | undefined> {
  try {
    if (!(await isLocationOn())) return undefined
    const { Geolocation } = await import('@capacitor/geolocation')
    const { coords } = await Geolocation.getCurrentPosition(wanted).catch(askWebView)
    return { latitude: coords.latitude, longitude: coords.longitude }
  } catch {
    // Desktop computers rarely know their position: the simulated phone is in Hangzhou.
    return isSimulated() ? { latitude: 30.2592, longitude: 120.1303 } : undefined
  }
}
