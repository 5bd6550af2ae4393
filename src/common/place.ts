/** A place as the map service returns it. The spot where the phone stands has no id. */
export interface SelectedLocation {
  id?: string
  name: string
  address: string
  /** Province, city and district. */
  pname: string
  cityname: string
  adname: string
  distance: string
  /** "longitude,latitude" */
  location: string
}

declare module './stored' {
  interface Stored {
    /** The place that the person has chosen. */
    location: SelectedLocation
  }
}

/** The place as one line. */
export const placeText = ({ pname, cityname, adname, address, name }: Partial<SelectedLocation>) =>
  [pname, cityname, adname, address, name].join('')
