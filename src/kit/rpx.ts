/** The screen is 750 rpx wide, and the root's font size is 100 rpx. */
export const rpx = (size: number) => `${size / 100}rem`

/** Converts the rpx sizes in an inline style. */
export const rpxStyle = (style: string) =>
  style.replace(/(-?[\d.]+)rpx/g, (_, size: string) => rpx(Number(size)))
