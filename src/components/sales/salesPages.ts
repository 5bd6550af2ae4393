const page = (name: string) => `/pages_shop/myShop/franchiseStoreTools/salesDetail/${name}`

/** A store's sales statistics. `text` is the label on the workbench, which differs for some pages. */
export const salesPages = [
  { title: '提货劵订单业绩', text: '提货券订单业绩', to: page('integral') },
  { title: '提货劵订单收入业绩', text: '提货券订单收入业绩', to: page('integralIncom') },
  { title: '促销活动业绩', text: '促销活动业绩', to: page('salesPromotion') },
]
export const leadersPage = { title: '团队长促销活动业绩', to: page('teamLeader') }
