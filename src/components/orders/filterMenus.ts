import { orderKinds } from '@/common/orders/order'

export interface FilterMenu {
  id: string
  title: string
  /** The first option selects everything. */
  options: { label: string; value: string | number }[]
}

/**
 * Filters of an order list. Servers read the selections by position: the first shown menu fills the first field,
 * whatever it filters by.
 */
export interface OrderFilter {
  selectTime: string | number
  wlStatus: string | number
  paymentType: string | number
  orderType: string | number
}
export const filterFields = ['selectTime', 'wlStatus', 'paymentType', 'orderType'] as const

export const noFilter = (): OrderFilter => ({ selectTime: '', wlStatus: '', paymentType: '', orderType: '' })

const menu = (id: string, title: string, options: Record<string, number>): FilterMenu => ({
  id,
  title,
  options: [
    { label: '全部', value: '' },
    ...Object.entries(options).map(([label, value]) => ({ label, value })),
  ],
})

export const orderMenus = [
  menu('time', '查询时间', { 当日: 1, 近七天: 2, 近一月: 3, 近三月: 4, 近半年: 5 }),
  menu('shippingM', '配送方式', { 物流配送: 0, 到店自提: 1 }),
  menu('paymentM', '支付方式', { 提货劵: 1, 现金: 2, '提货劵+现金': 3 }),
  menu('orderTy', '订单类型', {
    普通订单: orderKinds.ordinary,
    服务中心订单: orderKinds.serviceCentre,
    快消订单: orderKinds.quickSale,
    绿销订单: orderKinds.greenSale,
  }),
]

/** Filters for the orders sold by a salesperson. */
export const saleMenus = [
  menu('time', '查询时间', { 当日: 1, 上个月: 11, 近一月: 3, 近三月: 4, 近半年: 5 }),
  menu('modeType', '配送方式', { 物流: 0, 自提: 1 }),
]
