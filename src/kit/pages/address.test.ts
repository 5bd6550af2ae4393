import { expect, it } from 'vitest'
import { addressOf, readAddress } from './address'

it.each<[address: string, path: string, query: object]>([
  ['/pages/home', '/pages/home', {}],
  ['/a/b?id=7&name=%E7%BA%A2%20%26%20%E7%99%BD', '/a/b', { id: '7', name: '红 & 白' }],
  // A value that was encoded twice is decoded once.
  ['/a/b?url=%252Fx%253Fy', '/a/b', { url: '%2Fx%3Fy' }],
  ['/a/b?token=ab==&empty=&bare', '/a/b', { token: 'ab==', empty: '', bare: '' }],
  ['/a/b?discount=50%&id=1', '/a/b', { discount: '50%', id: '1' }],
  ['/a/b?url=http://x/?y=1', '/a/b', { url: 'http://x/?y=1' }],
  ['./c?id=1', '/pages/shop/c', { id: '1' }],
  ['../home', '/pages/home', {}],
  ['../../../../home', '/home', {}],
])('reads %s', (address, path, query) => {
  expect(readAddress(address, '/pages/shop/index')).toEqual({ path, query })
})

it('decodes exactly the values that were encoded', () => {
  const query = { text: '50% & more = ?#+', count: '0', empty: '' }
  const address = addressOf('/a/b', { ...query, left: undefined, out: null })
  expect(readAddress(address)).toEqual({ path: '/a/b', query })
})
