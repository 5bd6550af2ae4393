import type { Plugin } from 'postcss'

/** Sizes in rpx, of which the screen is 750 wide: the root's font size is 100 of them. */
export const rpxUnit = (): Plugin => ({
  postcssPlugin: 'rpx-unit',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(
      /(-?\d*\.?\d+)rpx/g,
      (_, size) => `${Number(size) / 100}rem`,
    )
  },
})
