const page = (name: string) => `/pages_shop/myShop/franchiseStoreTools/salesDetail/${name}`

/** How a store's business goes, by what was sold. */
export const salesPages = [
  { text: '提货券订单业绩', to: page('integral') },
  { text: '提货券订单收入业绩', to: page('integralIncom') },
  { text: '促销活动业绩', to: page('salesPromotion') },
]
export const leadersPage = { text: '团队长促销活动业绩', to: page('teamLeader') }
