import { expect, it } from 'vitest'
import { balanceOf } from '../../../backend/records/book'
import { mealsOf } from '../../../backend/meal/mealsOf'
import { accountOf } from '../../../backend/meal/records'
import { restaurantOf } from '../../../backend/meal/restaurants'
import { addPictures } from '../../../tests/album'
import { openApp } from '../../../tests/openApp'

it('reports a bank transfer once, which buys coupons after its confirmation', async () => {
  const app = await openApp('/pages_meal_coupon/home/buyMealCoupon?shopId=7104', { as: 'newcomer' })
  const { tap, fill, see, at, lose, flipSwitch, backend, page, switchUser } = app
  const { transfers } = mealsOf(backend)
  const before = transfers.length
  await fill('自定义购买金额(整数)', '300')
  await tap('确认购买')
  await tap(/^货款转账凭证/)
  await at('/pages_meal_coupon/paymentforPay/index')
  await addPictures(app, 'slip.png')
  await tap(/支付时间 请选择/)
  await tap('下一步')
  await tap('确认')
  const write = (field: string, text: string) => fill(page().querySelector(`[placeholder="${field}"]`)!, text)
  await write('请输入姓名', '吴悠')
  await tap('确认提交')
  await see('请填写金额并且汇款金额需大于0')
  await write('请输入金额', '500')
  lose('/meal/api/app')
  await tap('确认提交')
  await see(/未收到结果/)
  await tap('确认提交')
  await see('提交成功,等待审核通过哦!')
  expect(transfers).toHaveLength(before + 1)

  flipSwitch('餐券货款转账：财务到账')
  const newcomer = backend.users.byId('1005')!
  const income = () => balanceOf(backend.book.of(accountOf(newcomer, restaurantOf('7104')!), 'mealIncome'))
  expect(income().available).toBe(50_000)
  await switchUser('newcomer', '/pages_meal_coupon/home/buyMealCoupon?shopId=7104')
  await fill('自定义购买金额(整数)', '300')
  await tap('确认购买')
  await tap(/^货款余额/)
  await tap('立即支付')
  await tap('确认')
  await at('/pages_meal_coupon/payresult/success')
  expect(income().available).toBe(20_000)
})
