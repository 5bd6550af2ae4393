import type { SelectedLocation } from '../places/place'

/** From where distances are measured: the chosen place, or the middle of the town where it all began. */
export function originOf(place: SelectedLocation | undefined) {
  const [longitude, latitude] = place?.location.split(',') ?? []
  return longitude && latitude ? { longitude, latitude } : { longitude: 104.096488, latitude: 30.635261 }
}
