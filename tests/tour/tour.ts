import { existsSync } from 'node:fs'
import { dirname, relative } from 'node:path'
import { describe, expect, it } from 'vitest'
import { pages } from '../../src/app/pages'
import type { Row } from './row'

/** The tests open a page in this process; the walk, which has no document, in a browser. */
const { visit } = await (typeof document === 'undefined' ? import('../../e2e/visit') : import('./visit'))

export const builtPages = Object.entries(pages)
  .flatMap(([folder, rows]) => Object.keys(rows).map((name) => `src/${folder}/${name}`))
  .filter((page) => existsSync(`${page}.vue`))

/** The folder whose `tour.test.ts` visits what stands in this one: itself, or the next above it that has one. */
export const tourOf = (folder: string): string | undefined =>
  folder === 'src' ? undefined : existsSync(`${folder}/tour.test.ts`) ? folder : tourOf(dirname(folder))

/**
 * Visits the pages in the folder of a `tour.test.ts` and below it. A row says who opens a page, and with which query:
 *
 *   tour({ 'detail?id=10001': 'guest' })
 */
export function tour(rows: Record<string, Row>) {
  const folder = relative('.', dirname(expect.getState().testPath!))
  const built = builtPages
    .filter((page) => tourOf(dirname(page)) === folder)
    .map((page) => relative(folder, page))
  const toured = Object.keys(rows).map((address) => address.split('?')[0]!)
  const forgotten = built.filter((name) => !toured.includes(name))
  const unknown = toured.filter((name) => !built.includes(name))

  describe(folder, () => {
    it('has a row for each page', () => {
      const example = forgotten.map((name) => `'${name}': 'shopper'`).join(', ')
      expect(forgotten, `Say in ${folder}/tour.test.ts who opens them: tour({ ${example} })`).toEqual([])
      expect(unknown, `${folder}/tour.test.ts has rows for what is no page there`).toEqual([])
    })
    it.each(Object.entries(rows))('%s', (address, row) =>
      visit(`/${relative('src', folder)}/${address}`, row),
    )
  })
}
