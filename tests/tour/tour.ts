import { existsSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { pages } from '../../src/app/pages'
import type { Row } from './row'

/** The tests open a page in this process; the walk, which has no document, in a browser. */
const { visit } = await (typeof document === 'undefined' ? import('../../e2e/visit') : import('./visit'))

/**
 * Visits every built page of a folder. A row says who opens a page, and with which query:
 *
 *   tour('pages_goods', { 'detail?id=10001': 'guest' })
 */
export function tour(folder: string, rows: Record<string, Row>) {
  const built = Object.keys(pages[folder] ?? {}).filter((name) => existsSync(`src/${folder}/${name}.vue`))
  const toured = Object.keys(rows).map((address) => address.split('?')[0]!)
  const forgotten = built.filter((name) => !toured.includes(name))
  const unknown = toured.filter((name) => !built.includes(name))

  describe(`/${folder}`, () => {
    it('has a row for each page', () => {
      const example = forgotten.map((name) => `'${name}': 'shopper',`).join(' ')
      expect(forgotten, `Say in tests/tour/${folder}.test.ts who opens them, such as ${example}`).toEqual([])
      expect(unknown, `tests/tour/${folder}.test.ts names pages that are not there`).toEqual([])
    })
    it.each(Object.entries(rows))('%s', (address, row) => visit(`/${folder}/${address}`, row))
  })
}
