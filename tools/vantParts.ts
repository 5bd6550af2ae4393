import type { Plugin } from 'postcss'
import type { ComponentResolverObject } from 'unplugin-vue-components'

/**
 * Finds `<van-search>` in the file of its own. The component library's index would bring all its parts along, which
 * takes seconds in development and in every test.
 */
export const vantParts = (): ComponentResolverObject => ({
  type: 'component',
  resolve(tag) {
    const [, name] = /^Van([A-Z]\w+)$/.exec(tag) ?? []
    if (!name) return undefined
    const folder = `vant/es/${name.replace(/\B[A-Z]/g, '-$&').toLowerCase()}`
    return { name, from: `${folder}/index`, sideEffects: `${folder}/style/index` }
  },
})

/** The library brings its icon font along, and names a foreign server for browsers too old to read it. */
export const ownFont = (): Plugin => ({
  postcssPlugin: 'own-font',
  Declaration: {
    src: (declaration) => {
      declaration.value = declaration.value.replace(/,\s*url\(["']?\/\/[^)]*\)\s*format\([^)]*\)/, '')
    },
  },
})
