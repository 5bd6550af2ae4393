/** Sizes are given in rpx, of which the screen is 750 wide. The root's font size is 100 of them. */
export const rpx = (size: number) => `${size / 100}rem`

/** Turns the rpx sizes of a style text, as records and properties bring them. */
export const rpxStyle = (style: string) =>
  style.replace(/(-?[\d.]+)rpx/g, (_, size: string) => rpx(Number(size)))
