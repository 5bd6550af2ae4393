import { expect, it } from 'vitest'
import { directSalesApi } from '../../src/common/api/directSales'
import { bindApi } from '../../src/common/api/endpoint'
import { openApp } from '../../tests/openApp'

it('lists direct sales for sharing, for buying and by shop', async () => {
  const { services, backend } = await openApp('/pages/home', { as: 'promoter' })
  const api = bindApi(directSalesApi, services)
  const paging = { pageNo: 1, pageSize: 10 }
  const wine = backend.quickSales.goodsNamed('贺兰山东麓干红')!

  const shared = await api.pageDirectSalesShare({ shareType: 2, productId: wine.id, ...paging })
  expect(shared).toMatchObject({ success: true, data: { productId: wine.id, productPrice: '198.00' } })
  const detail = await api.getDirectSalesProductDetail({ id: wine.id, productType: 3 })
  expect(detail).toMatchObject({
    data: { shopName: '产地直供馆', productRepositoryList: [{ buyMinQuantity: 6 }] },
  })

  const byPrice = { shopId: wine.shopId, shortType: 1, shortField: 2, ...paging } as const
  const reply = await api.getDirectSalesShopProducts(byPrice)
  const list = reply.success && reply.data && 'list' in reply.data ? reply.data.list : []
  const prices = list.map(({ productPrice }) => Number(productPrice))
  expect(prices).toEqual(prices.toSorted((a, b) => a - b))
  expect(list.map(({ productId }) => productId)).toContain(wine.id)
})
