import { Capacitor } from '@capacitor/core'
import { simulatedPhone } from './simulated/phone'
import { isSimulated } from './simulated/standIn'

/** A spot on the earth, in the coordinates of satellites (WGS84). */
export interface Coordinates {
  latitude: number
  longitude: number
}

/** Whether the phone's location service is on at all. */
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
/** The plugin's word for a person who does not want to be found. */
const refused = 'OS-PLUG-GLOC-0003'

/** Many phones in China lack Google's services, by which alone the plugin finds a place there. */
function askWebView(failure: { code?: string }) {
  if (!Capacitor.isNativePlatform() || failure.code === refused) throw failure
  return new Promise<GeolocationPosition>((done, fail) =>
    navigator.geolocation.getCurrentPosition(done, fail, wanted),
  )
}

/** Where the phone is; nothing when it cannot tell. */
export async function getLocation(): Promise<Coordinates | undefined> {
  try {
    if (!(await isLocationOn())) return undefined
    const { Geolocation } = await import('@capacitor/geolocation')
    const { coords } = await Geolocation.getCurrentPosition(wanted).catch(askWebView)
    return { latitude: coords.latitude, longitude: coords.longitude }
  } catch {
    // A desktop computer seldom knows where it stands: the played phone lies in Hangzhou.
    return isSimulated() ? { latitude: 30.2592, longitude: 120.1303 } : undefined
  }
}
