import type { Region } from '../api/address'

/** Whether a name stands for the missing city of a municipality in the official list of regions. */
export const isCityPlaceholder = (city: string) => city === '市辖区' || city === '县'

/** A region in one text, which names a municipality once. */
export const regionText = ({ province, city, county }: Region) =>
  province + (city === province || isCityPlaceholder(city) ? '' : city) + county
