import type { SelectedLocation } from '../places/place'

/** The position from which distances are measured: the selected place, or the centre of Chengdu by default. */
export function originOf(place: SelectedLocation | undefined) {
  const [longitude, latitude] = place?.location.split(',') ?? []
  return longitude && latitude ? { longitude, latitude } : { longitude: 104.096488, latitude: 30.635261 }
}
