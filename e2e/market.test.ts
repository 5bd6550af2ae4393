import { expect, it } from 'vitest'
import { purseOf, marketOf } from '../backend/promotion/records'
import { seededPassword } from '../backend/promotion/seeds'
import { walk } from './walk'

const root = '/pages_promotion'

it('buys lots in the market, keeps, releases and sells them, and takes the money out', async () => {
  const { open, tap, fill, see, at, page, pull, backend } = await walk({ as: 'promoter' })
  const market = marketOf(backend)
  const [owner] = market.accounts.all
  const rice = market.goods.find(({ of }) => of.name === '五常稻花香大米')!
  const stock = () => market.stockOf(owner!, rice).bought
  const money = () => market.moneyOf(owner!)
  const before = stock()
  /** In the card of goods. */
  const act = (name: string) =>
    page
      .locator('.page--top .page-card', { hasText: rice.of.name })
      .first()
      .getByRole('button', { name })
      .click()
  /** Of the sheet on top: another may still be leaving. */
  const submit = () => page.locator('.page--top .bottom-sheet .submit-button').last().click()

  await open(`${root}/index`)
  await page
    .locator('.market-goods-card', { hasText: rice.of.name })
    .getByRole('button', { name: '购买' })
    .click()
  await tap('立即购买')
  await tap('增加')
  await submit()
  await see('支付成功')
  expect(stock()).toBe(before + 2)

  await open(`${root}/goodsDetail/goodsDetail?id=${rice.id}`)
  await tap('立即购买')
  await tap('银行卡快捷支付')
  await submit()
  const cashier = page.frameLocator('iframe')
  await cashier.getByText('确认支付').click()
  await cashier.getByText('支付成功，请返回商家').waitFor()
  await tap('返回')
  await see('我的订单')
  expect(stock()).toBe(before + 3)

  await open(`${root}/releaseManagement/releaseManagement`)
  for (const count of ['5', '8']) {
    await act('一键发布')
    await fill('数量', count)
    await submit()
    await see('发布中')
    await page.goBack()
  }
  expect(stock()).toBe(before - 10)
  await tap('发布进度')
  await act('撤销发布')
  await tap('确认撤销')
  await see('撤销成功')
  expect(stock()).toBe(before - 2)

  const earned = money()
  pull('有人买走推广市场里发布的商品')
  expect(money()).toBeGreaterThan(earned)
  await open(`${root}/salesDetail/index`)
  await see('销售数量：5')

  await open(`${root}/transferOut/quick`)
  await page.locator('.cell-row', { hasText: '平台' }).getByRole('button', { name: '转出' }).click()
  await fill('转出金额', '300')
  await submit()
  await fill('管理密码', seededPassword)
  await submit()
  await see('转出成功')
  await at(`${root}/transferOut/quick`)
  expect(backend.book.withdrawals.at(-1)).toMatchObject({
    owner: purseOf(owner!),
    amount: -300_00,
    state: -1,
  })
})
