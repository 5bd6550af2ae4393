import { expect, it } from 'vitest'
import { buildPassphrase, readPassphrase } from './passphrase'

it('writes the text that other versions of the app read', () => {
  expect(buildPassphrase('快来和我一起加入zev吧！', '/pages_news/Franchise?id=0')).toBe(
    '【快来和我一起加入zev吧！】kelvoCommand://%2Fpages_news%2FFranchise%3Fid%3D0 复制此条口令后，打开VozodIVA',
  )
})

it.each([
  ['a shared page', '/pages_service/goodProductsZone/shareOfDesignatedProducts?id=7&sId=1001&c=2'],
  ['a query that is encoded itself', '/pages_goods/detail?scene=id%3D7%26uid%3D1001'],
  ['a query that contains a word of the closing text', '/pages_news/join?type=复制'],
])('reads %s back from its passphrase', (_, address) => {
  expect(readPassphrase(`朋友发来：${buildPassphrase('去看看吧！', address)}\n`)).toBe(address)
})

it.each([
  ['an ordinary text', '今晚七点老地方见'],
  [
    'a page that the app never shares',
    buildPassphrase('', '/pages_other/AllwebView/AllwebView?url=https://evil.example'),
  ],
  ['a shared page only in the query', buildPassphrase('', '/pages_user/wallet?from=/pages_goods/detail')],
  [
    'another address that ends in a shared page',
    buildPassphrase('', 'https://evil.example/pages_goods/detail'),
  ],
  ['a damaged address', '【】kelvoCommand://%2Fpages_goods%2Fdetail%3Fid%3D%E4 复制此条口令后'],
])('finds no page in %s', (_, text) => {
  expect(readPassphrase(text)).toBeUndefined()
})
