import { expect, it } from 'vitest'
import { walk } from './walk'

it('ignores a quick second tap that would undo the first', async () => {
  const { page, open, tap, see } = await walk({ as: 'franchise' })
  await open('/pages_shop/myShop/franchiseStoreTools/stockGoods/index1')
  const shelf = page.locator('.stock-goods-card', { hasText: /下架$/ }).first().getByText('下架')
  const { x, y } = (await shelf.boundingBox())!
  const touch = () => page.touchscreen.tap(x + 20, y + 10)

  const bodies: string[] = []
  page.on('request', (request) => request.url().endsWith('/goodShelf') && bodies.push(request.postData()!))
  await touch()
  await see(/^上架$/)
  await touch()
  await tap(/^上架$/)
  await expect.poll(() => bodies.length).toBe(2)
})
