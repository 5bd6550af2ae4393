import type { Component } from 'vue'
import Publish from '~icons/ph/plus-square-duotone'
import Goods from '~icons/ph/package-duotone'
import Orders from '~icons/ph/receipt-duotone'
import Specifications from '~icons/ph/sliders-horizontal-duotone'
import Shop from '~icons/ph/storefront-duotone'
import Wallet from '~icons/ph/wallet-duotone'
import Apply from '~icons/ph/handshake-duotone'
import Factory from '~icons/ph/factory-duotone'
import Purchase from '~icons/ph/shopping-cart-simple-duotone'
import Purchases from '~icons/ph/clipboard-text-duotone'
import Stock from '~icons/ph/warehouse-duotone'
import VoucherOrders from '~icons/ph/ticket-duotone'
import PickUps from '~icons/ph/hand-arrow-down-duotone'
import Vouchers from '~icons/ph/coins-duotone'
import Sales from '~icons/ph/chart-line-up-duotone'
import Promote from '~icons/ph/megaphone-duotone'
import Account from '~icons/ph/bank-duotone'
import Documents from '~icons/ph/file-plus-duotone'
import Salespeople from '~icons/ph/users-three-duotone'
import Sign from '~icons/ph/signature-duotone'
import Supply from '~icons/ph/truck-duotone'
import { addressOf } from '@/kit'
import type { MyShop } from '@/common/api/myShop'
import type { EntryLook } from '@/components/cards/entryLook'
import { closureReason } from '@/components/merchant/useMyShop'

export interface Tool {
  text: string
  icon: Component
  look: EntryLook
  /** The page that the tool opens. Without one, the dashboard shows a sheet. */
  to?: string
  /** Stays available after the shop has been closed: it concerns money or paid orders. */
  availableWhenClosed?: true
}

const page = (path: string, query: Record<string, unknown> = {}) =>
  addressOf(`/pages_shop/myShop/${path}`, query as Record<string, string>)

export const signAgreement = ({ franchiseSigned }: Partial<MyShop>) =>
  page('utilities/storeApplication/index', { isSigned: franchiseSigned, isSupple: 1 })

/** Returns the tools for this kind of shop, in groups with a title. */
export function toolsOf(shop: Partial<MyShop>) {
  const { storeType, storeStatus, isDisplay, ownShopId: shopId, franchiseSigned: isSigned } = shop
  const kind = Number(storeType)

  const common: Tool[] = [
    { text: '发布商品', icon: Publish, look: 'goods', to: page('utilities/publishGood/step_1') },
    { text: '商品管理', icon: Goods, look: 'goods', to: page('utilities/manageGood', { newShopType: 0 }) },
    {
      text: '用户订单',
      icon: Orders,
      look: 'orders',
      to: page('utilities/userOrder/all'),
      availableWhenClosed: true,
    },
    { text: '规格管理', icon: Specifications, look: 'goods', to: page('utilities/specification/manage') },
    { text: '店铺信息', icon: Shop, look: 'documents', to: page('info') },
    {
      text: '我的账户',
      icon: Wallet,
      look: 'money',
      to: page('utilities/integral/index', { walletType: 'ORDINARY' }),
      availableWhenClosed: true,
    },
  ]
  if (kind === 1) {
    const to = page('utilities/storeApplication/index', { isSigned, isSupple: 0 })
    common.push({ text: '加盟店申请', icon: Apply, look: 'people', to })
  }
  if (kind !== 2) {
    const to = page('utilities/manufacturers/index', { shopId })
    common.push({ text: kind === 3 ? '厂家信息' : '成为厂家', icon: Factory, look: 'people', to })
  }

  const store: Tool[] = [
    { text: '我要进货', icon: Purchase, look: 'goods', to: page('franchiseStoreTools/purchaseGoods/index') },
    {
      text: '进货订单',
      icon: Purchases,
      look: 'orders',
      to: page('franchiseStoreTools/purchasingOrder/index'),
      availableWhenClosed: true,
    },
    { text: '进货商品', icon: Stock, look: 'goods', to: page('franchiseStoreTools/stockGoods/index') },
    {
      text: '提货券订单',
      icon: VoucherOrders,
      look: 'orders',
      to: page('franchiseStoreTools/scorecardOrder/index'),
      availableWhenClosed: true,
    },
    {
      text: '快消订单',
      icon: PickUps,
      look: 'orders',
      to: page('franchiseStoreTools/quickMarket/index', { shopId }),
      availableWhenClosed: true,
    },
    {
      text: '提货券账户',
      icon: Vouchers,
      look: 'money',
      to: page('utilities/integral/index', { walletType: 'SCORECARD' }),
      availableWhenClosed: true,
    },
    { text: '销售明细', icon: Sales, look: 'money' },
    {
      text: '宣传销售',
      icon: Promote,
      look: 'people',
      to: page('franchiseStoreTools/promoteSales/inviteAchievements'),
      availableWhenClosed: true,
    },
    {
      text: '货款账户',
      icon: Account,
      look: 'money',
      to: page('franchiseStoreTools/goodsAccount'),
      availableWhenClosed: true,
    },
    {
      text: '资料补充',
      icon: Documents,
      look: 'documents',
      to: page('franchiseStoreTools/supplementaryInformation', { shopId }),
    },
    {
      text: '销售员订单',
      icon: Salespeople,
      look: 'orders',
      to: page('franchiseStoreTools/salespersonOrder/index'),
    },
    { text: '协议补签', icon: Sign, look: 'documents', to: signAgreement(shop) },
  ]
  const supplier: Tool[] = [
    { text: '供货商品', icon: Goods, look: 'goods', to: page('supplierTools/supplierShop') },
    {
      text: '供货订单',
      icon: Supply,
      look: 'orders',
      to: page('supplierTools/supplierOrder'),
      availableWhenClosed: true,
    },
  ]

  const supplies = kind === 3 && isDisplay != null && [0, 1].includes(isDisplay)
  const groups = [
    { title: '常用工具', tools: common },
    ...(kind === 2 && storeStatus !== 2 ? [{ title: '加盟店工具', tools: store }] : []),
    ...(supplies ? [{ title: '供应商工具', tools: supplier }] : []),
  ]
  if (!closureReason(shop)) return groups
  return groups.map(({ title, tools }) => ({
    title,
    tools: tools.filter(({ availableWhenClosed }) => availableWhenClosed),
  }))
}
