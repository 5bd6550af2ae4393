import type { Region } from '../api/address'

/** Whether a name is the official list's placeholder for the missing city of a municipality. */
export const isCityPlaceholder = (city: string | undefined) => city === '市辖区' || city === '县'

/** A region as text. A municipality's name appears once, and parts that the server leaves out are skipped. */
export const regionText = ({ province, city, county }: Partial<Region>) =>
  [province, city === province || isCityPlaceholder(city) ? '' : city, county].join('')
