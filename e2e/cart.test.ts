import { it } from 'vitest'
import { walk } from './walk'

it('orders selected goods from the cart with the quantity just typed', async () => {
  const { open, tap, fill, see, at, back } = await walk({ as: 'shopper' })
  await open('/pages/shopCart')
  await tap('选择烟台红富士苹果 脆甜多汁')
  await fill('数量', '3')
  await tap('结算 (1)')
  await see('确认下单')
  await see('¥89.70')
  await back()
  await at('/pages/shopCart')
  await see('结算 (0)')
})
