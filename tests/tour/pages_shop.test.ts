import { orderOf, purchaseOf, refundWish, storeOrder, suppliedGoods, toBuyIn } from './records'
import { tour } from './tour'

tour('pages_shop', {
  'settled/bindCard': 'newcomer',
  'settled/baseInfo': 'applicant',
  'myShop/index': 'merchant',
  'myShop/info': 'merchant',
  'myShop/editShopInfo/servicePhone?phone=13800000002': 'merchant',
  'myShop/editShopInfo/sendMsg?phone=13800000002': 'merchant',
  'myShop/editShopInfo/editorPhone': { as: 'merchant', handed: () => ({ proved: true }) },
  'myShop/editShopInfo/savePos': {
    as: 'merchant',
    handed: () => ({ province: '山东省', city: '烟台市', county: '栖霞市', street: '果都路18号' }),
  },
  'myShop/utilities/userOrder/all': 'merchant',
  'myShop/utilities/userOrder/sendGoods': {
    as: 'merchant',
    query: (world) => ({ id: orderOf(world, 'merchant', 4).shop.id, type: '2' }),
  },
  'myShop/utilities/userOrder/applyRefund': {
    as: 'merchant',
    query: (world) => ({ id: orderOf(world, 'merchant', 8).shop.id }),
  },
  'myShop/utilities/storeApplication/index?isSigned=0&isSupple=0': 'merchant',
  'myShop/utilities/manufacturers/index?shopId=501': 'merchant',
  'myShop/franchiseStoreTools/supplementaryInformation?shopId=502': 'franchise',
  'myShop/utilities/manageGood': 'merchant',
  'myShop/utilities/specification/manage': 'merchant',
  'myShop/utilities/specification/add': 'merchant',
  'myShop/utilities/specification/edit': {
    as: 'merchant',
    handed: ({ specifications }) => ({
      id: specifications.all[0]!.id,
      specName: '果径',
      spec_value_name: '中果,大果,特大果',
    }),
  },
  'myShop/utilities/publishGood/step_1': 'merchant',
  'myShop/utilities/publishGood/step_2': 'merchant',
  'myShop/utilities/publishGood/addDetail': 'merchant',
  'myShop/utilities/publishGood/step_3_1': 'merchant',
  'myShop/utilities/publishGood/step_3_2': 'merchant',
  'myShop/utilities/publishGood/step_4': 'merchant',
  'myShop/utilities/publishGood/operateCount': {
    as: 'merchant',
    query: ({ goods }) => ({ productId: goods.named('烟台红富士苹果')!.id }),
  },
  'myShop/franchiseStoreTools/scorecardOrder/index': 'franchise',
  'myShop/franchiseStoreTools/scorecardOrder/orderDtails': {
    as: 'franchise',
    handed: (world) => storeOrder(world, 4),
  },
  'myShop/franchiseStoreTools/scorecardOrder/deliverGoods': {
    as: 'franchise',
    handed: (world) => ({ ...storeOrder(world, 3), type: 1 }),
  },
  'myShop/franchiseStoreTools/salesDetail/integral': 'franchise',
  'myShop/franchiseStoreTools/salesDetail/integralIncom': 'franchise',
  'myShop/franchiseStoreTools/salesDetail/salesPromotion': 'franchise',
  'myShop/franchiseStoreTools/salesDetail/teamLeader': 'franchise',
  'myShop/franchiseStoreTools/goodsAccount': 'franchise',
  'myShop/utilities/integral/index?walletType=ORDINARY': 'merchant',
  'myShop/utilities/integral/index?walletType=SCORECARD': 'franchise',
  'myShop/utilities/integral/withdraw?walletType=ORDINARY&availableBalance=100': 'merchant',
  'myShop/utilities/integral/result?walletType=ORDINARY': 'merchant',
  'myShop/utilities/integral/list': 'franchise',
  'myShop/utilities/integral/paymentList': 'merchant',
  'myShop/franchiseStoreTools/purchasingOrder/index': 'franchise',
  'myShop/franchiseStoreTools/purchasingOrder/orderDetail': {
    as: 'franchise',
    handed: (world) => ({ id: purchaseOf(world, 4).id }),
  },
  'myShop/franchiseStoreTools/purchasingOrder/refound': {
    as: 'franchise',
    handed: refundWish,
  },
  'myShop/franchiseStoreTools/purchasingOrder/refoundDetail': {
    as: 'franchise',
    query: (world) => ({ id: purchaseOf(world, 8).serialNumber }),
  },
  'myShop/supplierTools/supplierShop': 'supplier',
  'myShop/supplierTools/supplierShopDetail': { as: 'supplier', handed: suppliedGoods },
  'myShop/supplierTools/supplierOrder': 'supplier',
  'myShop/supplierTools/supplierOrderDetail': {
    as: 'supplier',
    handed: (world) => ({ serialNumber: purchaseOf(world, 4).serialNumber, currTabInd: 0 }),
  },
  'myShop/supplierTools/deliverGoods': {
    as: 'supplier',
    handed: (world) => purchaseOf(world, 3),
  },
  'myShop/scan/sellerRecord': 'merchant',
  'myShop/scan/recordDetail': {
    as: 'franchise',
    query: ({ orders }) => ({ orderId: orders.all.find(({ offline }) => offline)!.shops[0]!.id }),
  },
  'myShop/scan/collectionCode': { as: 'merchant', query: () => ({ Shopname: '大山鲜果行' }) },
  'myShop/scan/verifySell': {
    as: 'merchant',
    query: (world) => ({ orderId: orderOf(world, 'merchant', 4).shop.id }),
  },
  'myShop/franchiseStoreTools/salespersonOrder/index': 'franchise',
  'myShop/franchiseStoreTools/salespersonOrder/detail': {
    as: 'franchise',
    query: ({ quickSales }) => ({ id: quickSales.purchases[0]!.made.id }),
  },
  'myShop/franchiseStoreTools/salespersonOrder/confirmOrder': {
    as: 'franchise',
    stored: toBuyIn,
  },
})
