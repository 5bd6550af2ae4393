import { expect, it } from 'vitest'
import { addressOf } from '@/kit'
import { openPaths } from '@/common/api/openPaths'
import { mealSignInPath } from '@/common/requests/mealCoupon'
import { cardsOf } from '../backend/records/banks'
import { orderDataOf } from './orderDataOf'
import { openApp } from './openApp'

/**
 * Records that a user may not have yet, such as a bank card. Some servers refuse requests for missing records, and busy
 * servers refuse any request, so a refusal does not tell whether the record exists.
 */
const records: {
  page: string
  /** The path of the request for the record. */
  path: RegExp
  /** A stand-in user with such a record, and a part of it. */
  owner: string
  content: string | RegExp
  /** The button for users without the record, and what it opens: a page, or a part of this page. */
  create?: string
  start?: string
}[] = [
  {
    page: '/pages/subPackage/mine/setting/bindCard',
    path: new RegExp(openPaths.account.queryBoundCard),
    owner: 'franchise',
    content: '更改',
    create: '绑定银行卡',
    start: '请填写开户支行',
  },
  {
    page: '/pages_service/account/bankInfo',
    path: /bandingCard\/user$/,
    owner: 'merchant',
    content: '修改',
    create: '绑定银行卡',
    start: '/pages_service/account/bindBank',
  },
  {
    page: '/pages_live_app/bindCard/bankcardList',
    path: /local\/bank$/,
    owner: 'merchant',
    content: '编辑',
    create: '添加银行卡',
    start: '/pages_live_app/bindCard/bindCard',
  },
  {
    page: '/pages_live_app/bindCard/bindCard',
    path: /local\/bank$/,
    owner: 'merchant',
    content: '银行卡信息',
    create: '添加银行卡',
    start: '银行卡信息',
  },
  {
    page: '/pages_live_app/bindCard/password',
    path: /realNameOrPaypassword$/,
    owner: 'merchant',
    content: '检测您已设置管理安全密码',
    create: '设置密码',
    start: '确认密码',
  },
  {
    page: '/pages_meal_coupon/account/couponBankcardInfo',
    path: /\/meal/,
    owner: 'shopper',
    content: '编辑',
    create: '添加银行卡',
    start: '/pages_meal_coupon/account/couponBankcard',
  },
  {
    page: '/pages_meal_coupon/account/couponBankcard',
    path: /\/meal/,
    owner: 'shopper',
    content: '银行卡信息',
    create: '添加银行卡',
    start: '银行卡信息',
  },
  {
    page: '/pages_meal_coupon/account/couponPassword',
    path: /\/meal/,
    owner: 'shopper',
    content: '检测您已设置管理安全密码',
    create: '设置密码',
    start: '确认密码',
  },
  {
    page: '/pages_promotion/bindCard/bankcardList',
    path: /queryUserByAccounts$/,
    owner: 'promoter',
    content: '使用中',
    create: '去绑定',
    start: '/pages_promotion/bindCard/bindCard',
  },
  {
    page: '/pages_promotion/personalAuthentication/index',
    path: /queryUserByAccounts$/,
    owner: 'promoter',
    content: '身份证号',
    create: '开始认证',
    start: '点击进行下一步',
  },
  {
    page: '/pages_promotion/location/change',
    path: /selectUserAdd$/,
    owner: 'promoter',
    content: '编辑',
    create: '新增地址',
    start: '/pages_promotion/location/addLocation',
  },
  {
    page: '/pages_promotion/order/list',
    path: /selectDeliveryInfo$/,
    owner: 'promoter',
    content: '订单详情',
    create: '去购买',
    start: '/pages_promotion/index',
  },
  {
    page: '/pages_shop/settled/baseInfo',
    path: new RegExp(openPaths.myShop.queryMyShop),
    owner: 'applicant',
    content: /^拒绝理由/,
    create: '申请入驻',
    start: '店铺名称',
  },
  {
    page: '/pages_goods/detail?id=10001',
    path: /queryGoodsDetailedTwos$/,
    owner: 'shopper',
    content: '商品评价',
  },
]

const busy = '系统繁忙，请稍后再试'
const claims = /还没有|暂无|尚未|未绑定|未设置|下架/

const refusal = () => Response.json({ code: 500, success: false, message: busy })
const refuse = (paths: RegExp) => (answer: Response, path: string) => (paths.test(path) ? refusal() : answer)

it.each(records)('$page shows a refusal, and keeps what it has loaded', async (record) => {
  let isBusy = true
  const { see, tap, back, settle, page, services } = await openApp(record.page, {
    as: record.owner,
    answers: (answer, path) => (isBusy && record.path.test(path) ? refusal() : answer),
  })
  await see(busy)
  await settle()
  expect(page().textContent).not.toMatch(claims)
  isBusy = false
  await tap('重新加载')
  await see(record.content)
  isBusy = true
  services.$common.routerJump('/pages/subPackage/mine/setting/aboutWe')
  await settle()
  await back()
  await settle()
  await see(record.content)
  expect(page().textContent).not.toMatch(claims)
})

it.each(records.filter(({ create }) => create))(
  '$page lets a new user continue after a refusal',
  async ({ page, path, create, start }) => {
    const { see, tap, at } = await openApp(page, { as: 'newcomer', answers: refuse(path) })
    await see(busy)
    await tap(create!)
    await (start!.startsWith('/') ? at(start!) : see(start!))
  },
)

it('changes the card for live income although the server refuses to return it again', async () => {
  let isBusy = false
  const { see, fill, tap, requests } = await openApp('/pages_live_app/bindCard/bindCard', {
    as: 'merchant',
    answers: (answer, path) => (isBusy && path.endsWith('/local/bank') ? refusal() : answer),
  })
  await see('银行卡信息')
  isBusy = true
  await fill('请填写银行开户行详细名称', '湖滨支行')
  await tap('确定绑定')
  await see('绑定成功')
  expect(requests.find(({ path }) => path.endsWith('/updateRealNameInfo'))!.body).toContain('"id":"B1002"')
})

it('binds no second card for live income after a lost response', async () => {
  const { see, fill, tap, lose, backend, requests } = await openApp('/pages_live_app/bindCard/bindCard', {
    as: 'shopper',
    answers: refuse(/local\/bank$/),
  })
  await tap('添加银行卡')
  const [card] = cardsOf(backend.users.all.find(({ name }) => name === 'shopper')!)
  await fill('请填写银行卡号', card!.number)
  await fill('请填写银行完整名称；如：中国工商银行', card!.bank.name)
  await fill('请填写银行开户行详细名称', '湖滨支行')
  await fill('请填写银行卡预留电话', card!.phone)
  lose('/updateRealNameInfo')
  await tap('确定绑定')
  await see('请求失败')
  await tap('确定绑定')
  await see(busy)
  expect(requests.filter(({ path }) => path.endsWith('/updateRealNameInfo'))).toHaveLength(1)
})

it.each([
  ['/pages_live_app/liveStreamIncome/liveStreamIncome', 'merchant', '提现', /realNameOrPaypassword$/],
  ['/pages/index', 'shopper', '主播中心', /anchor\/record$/],
])('%s stays open after a refusal', async (page, as, action, path) => {
  const { see, tap, settle, stack } = await openApp(page, { as, answers: refuse(path) })
  await settle()
  await tap(action)
  await see(busy)
  await settle()
  expect(document.querySelector('.feedback')!.textContent).not.toMatch(claims)
  expect(stack()).toEqual([page])
})

it.each([
  ['/pages/index', '商家入驻', '绑定银行卡', /bandingCard\/user$/, '/pages_shop/settled/bindCard'],
  [
    '/pages/index',
    '商家入驻',
    '申请入驻',
    new RegExp(openPaths.myShop.queryMyShop),
    '/pages_shop/settled/bindCard',
  ],
  [
    '/pages_promotion/my',
    '密码管理',
    '设置管理密码',
    /queryUserByAccounts$/,
    '/pages_promotion/password/index',
  ],
])('%s offers what “%s” requires after a refusal', async (page, entry, create, path, start) => {
  const { see, tap, at } = await openApp(page, { as: 'newcomer', answers: refuse(path) })
  await tap(entry)
  await see(busy)
  await tap(create)
  await at(start)
})

const refused: { page: string; as: string; path: RegExp; shown: RegExp; wrong: RegExp }[] = [
  {
    page: '/pages_meal_coupon/account/index',
    as: 'shopper',
    path: /\/meal/,
    shown: /可提取货款--储值余额--用餐券--/,
    wrong: /0\.00/,
  },
  {
    page: '/pages_user/order/determineOrder?redUrl=1',
    as: 'franchise',
    path: /purchase-discount$/,
    shown: /已抵扣加载失败，点击重试.*合计：\s*--.*实付款：\s*--/,
    wrong: /已抵扣\s*¥/,
  },
  {
    page: '/pages/subPackage/mine/vipUserDetail/index',
    as: 'promoter',
    path: /queryDerictMemAll$/,
    shown: /系统繁忙/,
    wrong: /本期达标好友/,
  },
  {
    page: '/pages_live_anchor/anchorCenter/anchor_myFans',
    as: 'merchant',
    path: /getFansList$/,
    shown: /我的粉丝.*系统繁忙/,
    wrong: /\(0\)/,
  },
  {
    page: '/pages_goods/comment?id=10001',
    as: 'shopper',
    path: /comments$/,
    shown: /系统繁忙/,
    wrong: /全部0/,
  },
]
it.each(refused)('$page shows neither 0 nor a wrong total after a refusal', async (row) => {
  const { page, settle } = await openApp(row.page, {
    as: row.as,
    answers: refuse(row.path),
    stored: { skuData: orderDataOf({ 红颜草莓: 2 }) },
  })
  await settle()
  expect(page().textContent).toMatch(row.shown)
  expect(page().textContent).not.toMatch(row.wrong)
})

it("shows why a market order's address is missing", async () => {
  let isBusy = true
  const { see, tap, page } = await openApp('/pages_promotion/order/list', {
    as: 'promoter',
    answers: (answer, path) => (isBusy && path.endsWith('/selectOrderDetails') ? refusal() : answer),
  })
  await tap('待收货')
  await tap('订单详情')
  await see(/^收货地址加载失败 系统繁忙/)
  isBusy = false
  await tap('重新加载')
  await see(/^广东省深圳市/)
  expect(page().textContent).not.toContain(busy)
})

it("shows a refusal of the restaurants' sign-in instead of the mall's login page", async () => {
  const orders = '/pages_meal_coupon/buyOrder/index'
  let isBusy = true
  const { see, tap, pass, settle, stack } = await openApp(orders, {
    as: 'shopper',
    intercept: async (request, send) =>
      isBusy && request.headers.get('service') === mealSignInPath ? refusal() : send(),
  })
  await see(busy)
  await pass(2000)
  await settle()
  expect(stack()).toEqual([orders])
  isBusy = false
  await tap('重新加载')
  await see('湖边小馆·杭帮菜')
})

it("opens the address book when the server refuses a new user's default address", async () => {
  const { tap, at } = await openApp('/pages_user/order/determineOrder', {
    as: 'newcomer',
    answers: refuse(new RegExp(openPaths.addresses.queryDefaultAddress)),
    stored: { skuData: orderDataOf({ 红颜草莓: 2 }) },
  })
  await tap('立即购买')
  await at('/pages_other/address/changeAddress')
})

it.each([
  ['selectUserAdd', '/pages_promotion/location/change', '暂无地址'],
  ['selectDeliveryInfo', '/pages_promotion/order/list', '还没有订单赶紧去下单吧'],
])('reads null as an empty list: %s', async (path, page, emptyText) => {
  const { see } = await openApp(page, {
    as: 'promoter',
    answers: (answer, requestedPath) =>
      requestedPath.endsWith(path)
        ? Response.json({ code: 200, success: true, data: { list: null } })
        : answer,
  })
  await see(emptyText)
})

it('stays on an after-sales case when the server refuses to return it again', async () => {
  const page = '/pages_service/after_sales_serveice/sales_service_details'
  let isBusy = false
  const { services, backend, see, tap, pass, at } = await openApp('/pages/index', {
    as: 'shopper',
    answers: (answer, path) => (isBusy && path.endsWith('/selectDetails') ? refusal() : answer),
  })
  const [sale] = backend.afterSales.of(backend.users.all.find(({ name }) => name === 'shopper')!)
  services.$common.routerJump(addressOf(page, { id: sale!.number }))
  await see('取消退货退款')
  isBusy = true
  await tap('取消退货退款')
  await tap('确认')
  await see(busy)
  await pass(3000)
  await at(page)
})

it('lets users transfer market money although the server refuses to say whether they have an account', async () => {
  const { tap, at, settle } = await openApp('/pages_promotion/transferOut/index', {
    as: 'promoter',
    answers: refuse(/isOpenAccount$/),
  })
  await settle()
  await tap('转出')
  await at('/pages_promotion/transferOut/quick')
})
