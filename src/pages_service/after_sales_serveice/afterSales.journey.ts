import type { Journey } from '../../../tools/journeys/journey'

/** A shopper returns goods and uploads a picture of the defect. */
export default {
  as: 'shopper',
  start: '/pages_user/order/search?id=4',
  steps: [
    { tap: '申请售后', beside: '清远走地鸡' },
    { tap: '添加图片', unless: '删除图片' },
    { tap: '从相册选择', risky: true },
    { tap: '确认退款', risky: true },
  ],
  end: '申请成功',
  made: ({ afterSales }) => afterSales.all.map(({ pictures }) => pictures.length),
  needsKeys: true,
} satisfies Journey
