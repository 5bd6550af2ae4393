import { hour } from '../dates'

export interface Parcel {
  number: string
  courier: string
  /** The courier's phone number. */
  phone: string
  /** Tracking messages, newest first. */
  journey: { at: number; text: string }[]
}

export const couriers = [
  { id: '1', sign: 'SF', name: '顺丰速运', phone: '95338' },
  { id: '2', sign: 'ZT', name: '中通快递', phone: '95311' },
  { id: '3', sign: 'YT', name: '圆通速递', phone: '95554' },
  { id: '4', sign: 'JD', name: '京东物流', phone: '950616' },
  { id: '5', sign: 'YD', name: '韵达快递', phone: '95546' },
  { id: '6', sign: 'ST', name: '申通快递', phone: '95543' },
  { id: '7', sign: 'JT', name: '极兔速递', phone: '956025' },
  { id: '8', sign: 'DB', name: '德邦快递', phone: '95353' },
  { id: '9', sign: 'EMS', name: '中国邮政EMS', phone: '11183' },
] as const
type Courier = (typeof couriers)[number]

/** Tracking messages of a parcel, in this order. */
const stations = [
  '商家已发货，包裹等待揽收',
  '快递员已揽收，正发往分拨中心',
  '包裹已到达分拨中心，正在分拣',
  '包裹已离开分拨中心，发往收货城市',
  '包裹已到达收货城市的营业点',
  '快递员正在派送，请保持电话畅通',
  '包裹已签收，感谢使用',
]
/** Time between two tracking messages. */
const leg = 12 * hour

let lastNumber = 31_204_500

/** Creates a parcel with a generated tracking number. */
export function sendParcel(at: number): Parcel {
  const number = ++lastNumber
  const courier = couriers[number % 4] ?? couriers[0]
  return handOver(courier, `${courier.sign}${number}0018`, at)
}

/** Registers a parcel with the courier and tracking number that a shop has entered. */
export function handOver({ name, phone }: Courier, number: string, at = Date.now()) {
  const parcel: Parcel = { number, courier: name, phone, journey: [] }
  moveParcel(parcel, at)
  return parcel
}

/** Adds the next tracking message. Returns whether there was one. */
export function moveParcel(parcel: Parcel, at = Date.now()) {
  const text = stations[parcel.journey.length]
  if (text) parcel.journey.unshift({ at, text })
  return text !== undefined
}

/** Adds all tracking messages that are due. */
export function travel(parcel: Parcel, now = Date.now()) {
  for (let last = parcel.journey[0]; last && last.at + leg <= now; last = parcel.journey[0])
    if (!moveParcel(parcel, last.at + leg)) return
}

/** Time of delivery. */
export const arrivalOf = ({ journey }: Parcel) =>
  journey.length === stations.length ? journey[0]?.at : undefined

/** An order's tracking numbers, as all responses send them. */
export const numbersOf = (parcels: Parcel[]) => parcels.map(({ number }) => number).join('#')
