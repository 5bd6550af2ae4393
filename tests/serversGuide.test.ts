import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { openPaths } from '@/common/api/openPaths'
import { newIdempotencyKey } from '@/kit'
import { openServices } from './openServices'

const guide = readFileSync('docs/servers.md', 'utf8')
const catalogue = readdirSync('src/common/api')
  .map((file) => readFileSync(`src/common/api/${file}`, 'utf8'))
  .join('\n')

const namesIn = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name!)

it.each([
  ['settings', namesIn(readFileSync('.env', 'utf8'), /^(\w+)=/gm)],
  ['roles of open paths', Object.keys(openPaths)],
  ['open fields', namesIn(catalogue, /@open \*\/\s*(?:export type )?(\w+)/g)],
])('the guide for connecting servers names all %s', (_, names) => {
  expect(names.length).toBeGreaterThan(5)
  expect(names.filter((name) => !guide.includes(`\`${name}\``))).toEqual([])
})

it('the guide names only existing requests', () => {
  const requests = namesIn(guide, /`((?:\/|query|list)[\w/%-]+)`/g)
  const others = ['/aishop', '/servers/']
  expect(requests.filter((request) => !others.includes(request) && !catalogue.includes(request))).toEqual([])
})

it('the guide names all headers that servers must allow', async () => {
  const services = await openServices({
    token: 'mall',
    userInfo: { userId: '1001', dream: { accessToken: 'live' } } as never,
    userMealCouponInfo: { token: 'meal' },
  })
  const input = { id: '1' }
  await services.$http('/a', 'POST', input, { idempotencyKey: newIdempotencyKey() })
  await services.$wxhttps('/a', 'POST', input)
  await services.httplive.postVor('', input, { service: '/a' })
  await services.mealCouponPost('/a', input)
  const headers = new Set(
    services.requests.flatMap((request) => [...request.headers.keys()].map((name) => name.toLowerCase())),
  )
  const [, allowed = ''] = /Access-Control-Allow-Headers: (.*)/.exec(guide) ?? []
  expect(allowed.toLowerCase().split(', ').sort()).toEqual([...headers].sort())
})
