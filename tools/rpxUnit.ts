import type { Plugin } from 'postcss'

/** Converts sizes from rpx to rem. The screen is 750 rpx wide, and the root's font size is 100 rpx. */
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
