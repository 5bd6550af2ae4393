import type { Plugin } from 'vite'
import { openPaths } from '../src/common/api/openPaths.ts'

/** Returns the path that an expression such as `openPaths.cart.getCartCount` stands for. */
export function openPathOf(expression: string) {
  let path: unknown = openPaths
  for (const name of expression.split('.').slice(1)) path = (path as Record<string, unknown>)[name]
  return path as string
}

/** Writes the paths into the API catalogue, so that pages do not load those of all others. */
export const inlineOpenPaths = (): Plugin => ({
  name: 'open-paths',
  apply: 'build',
  transform: {
    filter: { id: /\/src\/common\/api\//, code: 'openPaths.' },
    handler: (code) => code.replace(/\bopenPaths(\.\w+)+/g, (path) => JSON.stringify(openPathOf(path))),
  },
})
