/**
 * The parcel numbers of an order, which are joined by "#" or, in older orders, by commas. Typed and pasted ones can
 * also stand in lines.
 */
export const parcelNumbersIn = (text: string | null | undefined) =>
  (text ?? '')
    .split(/[#,\n]/)
    .map((number) => number.replace(/\s/g, ''))
    .filter(Boolean)
export const joinedParcelNumbers = (text: string | null | undefined) => parcelNumbersIn(text).join('#')
