import {
  boughtGoods,
  purchaseOf,
  quickMarketOrder,
  refundWish,
  storeOrder,
  toBuyIn,
} from '../../../../tests/tour/records'
import { tour } from '../../../../tests/tour/tour'

tour({
  'supplementaryInformation?shopId=502': 'franchise',
  'purchaseGoods/index': 'franchise',
  'purchaseGoods/factory': {
    as: 'franchise',
    handed: ({ shops }) => ({ ...shops.byId('516'), address: '丰盈路2号', logoUrl: shops.byId('516')!.logo }),
  },
  'purchaseGoods/product': {
    as: 'franchise',
    query: ({ goods }) => ({ id: goods.named('zev植物蛋白饮')!.id, productType: '2' }),
  },
  'purchaseGoods/search': 'franchise',
  'purchaseGoods/enterprise?id=516': 'franchise',
  'scorecardOrder/index': 'franchise',
  'scorecardOrder/orderDtails': {
    as: 'franchise',
    handed: (world) => storeOrder(world, 4),
  },
  'scorecardOrder/deliverGoods': {
    as: 'franchise',
    handed: (world) => ({ ...storeOrder(world, 3), type: 1 }),
  },
  'quickMarket/index?shopId=502': 'franchise',
  'quickMarket/orderDtails': { as: 'franchise', handed: quickMarketOrder },
  'stockGoods/index': 'franchise',
  'stockGoods/index1': 'franchise',
  'stockGoods/supplier?id=516&shopName=产地直供馆': 'franchise',
  'stockGoods/search': 'franchise',
  'stockGoods/details': { as: 'franchise', handed: boughtGoods },
  'salesDetail/integral': 'franchise',
  'salesDetail/integralIncom': 'franchise',
  'salesDetail/salesPromotion': 'franchise',
  'salesDetail/teamLeader': 'franchise',
  goodsAccount: 'franchise',
  'payGoods/purchasePayment?shopId=516': 'franchise',
  'payGoods/resultFeedback': 'franchise',
  'payGoods/historyResultFeedback': 'franchise',
  'promoteSales/inviteAchievements': 'franchise',
  'promoteSales/inviteWithdrawal': 'franchise',
  'promoteSales/inviteStore': 'franchise',
  'promoteSales/myInvite': 'franchise',
  'purchasingOrder/index': 'franchise',
  'purchasingOrder/orderDetail': {
    as: 'franchise',
    handed: (world) => ({ id: purchaseOf(world, 4).id }),
  },
  'purchasingOrder/refound': {
    as: 'franchise',
    handed: refundWish,
  },
  'purchasingOrder/refoundDetail': {
    as: 'franchise',
    query: (world) => ({ id: purchaseOf(world, 8).serialNumber }),
  },
  'salespersonOrder/index': 'franchise',
  'salespersonOrder/detail': {
    as: 'franchise',
    query: ({ quickSales }) => ({ id: quickSales.purchases[0]!.made.id }),
  },
  'salespersonOrder/confirmOrder': {
    as: 'franchise',
    stored: toBuyIn,
  },
})
