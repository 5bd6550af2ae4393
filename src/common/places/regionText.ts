import type { Region } from '../api/address'

/** A region in one text; a municipality stands in it once. */
export const regionText = ({ province, city, county }: Region) =>
  province + (city === province ? '' : city) + county
