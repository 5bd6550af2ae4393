import { it } from 'vitest'
import { orderDataOf } from './orderDataOf'
import { openApp } from './openApp'

/** Requests for records that a new user does not have yet. Some servers refuse them instead of returning no data. */
const optionalRecords =
  /queryUserByAccounts|selectUserAdd|selectDeliveryInfo|realNameInfo\/local|realNameOrPaypassword|bandingCard\/user|queryUnionPayCard|user-address\/default|anchor\/record|\/meal/

it.each([
  ['/pages_promotion/personalAuthentication/index', '点击进行下一步'],
  ['/pages_promotion/password/index', '再次输入:'],
  ['/pages_promotion/bindCard/bindCard', '设置管理密码'],
  ['/pages_promotion/bindCard/bankcardList', '去绑定'],
  ['/pages_promotion/location/change', '暂无地址'],
  ['/pages_promotion/order/list', '去购买'],
  ['/pages_live_app/bindCard/bankcardList', '添加银行卡'],
  ['/pages_live_app/bindCard/bindCard', '银行卡信息'],
  ['/pages_live_app/bindCard/password', '确认密码'],
  ['/pages_meal_coupon/account/couponBankcardInfo', '添加银行卡'],
  ['/pages_meal_coupon/account/couponBankcard', '你还未设置安全密码'],
  ['/pages_meal_coupon/account/couponPassword', '确认密码'],
  ['/pages/subPackage/mine/setting/bindCard', '确认'],
])('lets a user without a record start on %s', async (page, start) => {
  const { see } = await openApp(page, { as: 'newcomer', answers: refuse })
  await see(start)
})

const refuse = (answer: Response, path: string) =>
  optionalRecords.test(path) ? Response.json({ code: 500, success: false, message: '暂无数据' }) : answer

it.each([
  ['商家入驻', '/pages_shop/settled/bindCard'],
  ['主播中心', '/pages_live_app/liveAttestation'],
])('lets a new user apply by “%s”', async (entry, page) => {
  const { tap, at } = await openApp('/pages/index', { as: 'newcomer', answers: refuse })
  await tap(entry)
  await at(page)
})

it("opens the address form before a new user's first order", async () => {
  const { tap, at } = await openApp('/pages_user/order/determineOrder', {
    as: 'newcomer',
    answers: refuse,
    stored: { skuData: orderDataOf({ 红颜草莓: 2 }) },
  })
  await tap('立即购买')
  await at('/pages_other/address/changeAddress')
})
