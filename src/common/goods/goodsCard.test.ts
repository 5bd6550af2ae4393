import { expect, it } from 'vitest'
import { goodsAddress } from './goodsCard'

it.each([
  [{ id: '12', productId: '88', salesModeId: 4, productType: 1 }, 'id=88&salesModeId=4&productType=1'],
  [{ id: '12' }, 'id=12&salesModeId=null&productType=null'],
  [{ id: '12', salesModeId: 0, productType: 2 }, 'id=12&salesModeId=null&productType=null'],
  [{ id: '12', productType: '' as unknown as number }, 'id=12&salesModeId=null&productType=0'],
])('opens the details of %o', (goods, query) => {
  expect(goodsAddress(goods)).toBe(`/pages_goods/detail?${query}`)
})

it('marks goods of a shop', () => {
  expect(goodsAddress({ id: '1', productType: 0 }, { ofShop: true })).toMatch(/productType=0&goodsType=1$/)
  expect(goodsAddress({ id: '1', productType: 1 }, { ofShop: true })).not.toContain('goodsType')
})
