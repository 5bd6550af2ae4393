import type { ClosureObstacle } from '@/common/api/account'
import { orderTabAddress } from '@/common/orders/orderTabs'

const shop = '/pages_shop/myShop'
const store = `${shop}/franchiseStoreTools`
const wallet = `${shop}/utilities/integral/index?walletType=`

/** The pages where the user can settle open orders and balances. */
export const orderPages: Partial<Record<ClosureObstacle, string>> = {
  memberOrders: orderTabAddress('全部'),
  quickSales: '/pages_user/order/quickConsumptionOrder',
  purchases: `${store}/purchasingOrder/index`,
  salesPurchases: `${store}/salespersonOrder/index`,
  shopOrders: `${shop}/utilities/userOrder/all`,
  supplies: `${shop}/supplierTools/supplierOrder`,
  pickUps: `${store}/quickMarket/index`,
}
export const moneyPages: Partial<Record<ClosureObstacle, string>> = {
  sales: `${wallet}ORDINARY`,
  register: `${wallet}GENET`,
  vouchers: `${wallet}SCORECARD`,
  commission: `${store}/promoteSales/inviteAchievements`,
  funds: `${store}/goodsAccount`,
  liveIncome: '/pages_live_app/liveStreamIncome/liveStreamIncome',
}
