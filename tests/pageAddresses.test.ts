import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { pages } from '@/app/pages'
import { findRoute } from '@/app/routes'

const declared = Object.entries(pages).flatMap(([folder, rows]) =>
  Object.keys(rows).map((name) => `/${folder}/${name}`),
)
/** A page of the payment provider's mini program, and a picture. */
const notOurs = ['/pages/pay/index', '/pages_login/static/app-plus/tel_login_']

/** Whether the address is a page or a folder of pages, or the start of a page's address when a variable follows. */
const isKnown = (address: string, isOpen: boolean) =>
  findRoute(address) !== undefined ||
  declared.some((page) => page.startsWith(isOpen ? address : address.replace(/\/?$/, '/')))

it('links only to declared pages', () => {
  const unknown: string[] = []
  for (const folder of ['src', 'backend'])
    for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
      if (!/(?<!\.test)\.(ts|vue)$/.test(file)) continue
      const code = readFileSync(`${folder}/${file}`, 'utf8')
      for (const [, address, variable] of code.matchAll(/(?<![\w@.*])(\/pages\w*\/[\w/.-]*)(\$\{)?/g))
        if (!isKnown(address!, variable !== undefined) && !notOurs.includes(address!))
          unknown.push(`${folder}/${file}: ${address}`)
    }
  expect(unknown, 'src/app/pages.ts declares no page at these addresses').toEqual([])
})
