import { hour } from '../dates'

export interface Parcel {
  number: string
  courier: string
  /** The courier's. */
  phone: string
  /** The latest first. Empty until the courier has fetched it. */
  journey: { at: number; text: string }[]
}

const couriers = [
  ['SF', '顺丰速运', '95338'],
  ['ZT', '中通快递', '95311'],
  ['YT', '圆通速递', '95554'],
  ['JD', '京东物流', '950616'],
] as const

/** What happens to a parcel on its way, in this order. */
const stations = [
  '商家已发货，包裹等待揽收',
  '快递员已揽收，正发往分拨中心',
  '包裹已到达分拨中心，正在分拣',
  '包裹已离开分拨中心，发往收货城市',
  '包裹已到达收货城市的营业点',
  '快递员正在派送，请保持电话畅通',
  '包裹已签收，感谢使用',
]
/** From this station on, the goods are at the buyer's door. */
export const lastStation = stations.length

let lastNumber = 31_204_500

/** A parcel that has passed so many stations since it left, one every few hours. */
export function sendParcel(at: number, passed = 1): Parcel {
  const number = ++lastNumber
  const [sign, courier, phone] = couriers[number % couriers.length] ?? couriers[0]
  const parcel: Parcel = { number: `${sign}${number}0018`, courier, phone, journey: [] }
  for (let station = 0; station < passed; station++) moveParcel(parcel, at + station * 7 * hour)
  return parcel
}

/** On to its next station; the answer tells whether there was one. */
export function moveParcel(parcel: Parcel, at = Date.now()) {
  const text = stations[parcel.journey.length]
  if (text) parcel.journey.unshift({ at, text })
  return text !== undefined
}
