import { NoReply, request, type Coordinates } from '@/kit'
import type { SelectedLocation } from './place'
import { appConfig } from './settings'

/** A spot's longitude and latitude, as the map service writes them. */
export const spotText = ({ longitude, latitude }: Coordinates) => `${longitude},${latitude}`

interface Address {
  formatted_address: string
  /** A part that the spot does not have comes as an empty list: a municipality has no city. */
  addressComponent: Record<'province' | 'city' | 'district' | 'township', string | []>
}

/** Where a spot lies; nothing when the service does not know or answer. */
export async function placeAt(spot: Coordinates): Promise<SelectedLocation | undefined> {
  const location = spotText(spot)
  const address = (await ask<{ regeocode?: Address }>('/v3/geocode/regeo', { location }))?.regeocode
  if (!address) return undefined
  const { province, city, district, township } = address.addressComponent
  const above = [province, city, district, township].join('')
  return {
    pname: String(province),
    cityname: String(city.length ? city : province),
    adname: String(district),
    address: String(township),
    name: address.formatted_address.replace(above, ''),
    distance: '',
    location,
  }
}

/** Places near a spot ("longitude,latitude"), or in the whole country for an empty one. */
export async function placesAround(location: string, keywords = '') {
  const reply = await ask<{ pois?: SelectedLocation[] }>(location ? '/v3/place/around' : '/v3/place/text', {
    location,
    keywords,
  })
  return reply?.pois ?? []
}

async function ask<Answer>(path: string, query: Record<string, string>) {
  try {
    const { data } = await request({
      url: appConfig.mapUrl + path,
      data: { key: appConfig.mapKey, ...query },
      timeout: 10_000,
    })
    return data as Answer
  } catch (error) {
    if (error instanceof NoReply) return undefined
    throw error
  }
}
