import { Capacitor } from '@capacitor/core'
import { playedPhone } from './play/phone'
import { isPlayed } from './play/standIn'

/** A spot on the earth, in the coordinates of satellites (WGS84). */
export interface Coordinates {
  latitude: number
  longitude: number
}

/** Whether the phone's location service is on at all. */
export async function isLocationOn() {
  if (!Capacitor.isNativePlatform()) return !isPlayed() || playedPhone().location
  try {
    const { Geolocation } = await import('@capacitor/geolocation')
    await Geolocation.checkPermissions()
    return true
  } catch {
    return false
  }
}

/** Where the phone is; nothing when it cannot tell. */
export async function getLocation(): Promise<Coordinates | undefined> {
  try {
    if (!(await isLocationOn())) return undefined
    const { Geolocation } = await import('@capacitor/geolocation')
    const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 8000 })
    return { latitude: coords.latitude, longitude: coords.longitude }
  } catch {
    // A desktop computer seldom knows where it stands: the played phone lies in Hangzhou.
    return isPlayed() ? { latitude: 30.2592, longitude: 120.1303 } : undefined
  }
}
