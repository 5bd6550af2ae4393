import { orderOf } from '../../../../tests/tour/records'
import { tour } from '../../../../tests/tour/tour'

tour({
  'userOrder/all': 'merchant',
  'userOrder/sendGoods': {
    as: 'merchant',
    query: (world) => ({ id: orderOf(world, 'merchant', 4).shop.id, type: '2' }),
  },
  'userOrder/applyRefund': {
    as: 'merchant',
    query: (world) => ({ id: orderOf(world, 'merchant', 8).shop.id }),
    // A decision on a refund requires both the goods and the buyer's reason.
    except: 'with its main response alone',
  },
  'storeApplication/index?isSigned=0&isSupple=0': 'merchant',
  'manufacturers/index?shopId=501': 'merchant',
  manageGood: 'merchant',
  'specification/manage': 'merchant',
  'specification/add': 'merchant',
  'specification/edit': {
    as: 'merchant',
    handed: ({ specifications }) => ({
      id: specifications.all[0]!.id,
      specName: '果径',
      spec_value_name: '中果,大果,特大果',
    }),
  },
  'publishGood/step_1': 'merchant',
  'publishGood/step_2': 'merchant',
  'publishGood/addDetail': 'merchant',
  'publishGood/step_3_1': 'merchant',
  'publishGood/step_3_2': 'merchant',
  'publishGood/step_4': 'merchant',
  'publishGood/operateCount': {
    as: 'merchant',
    query: ({ goods }) => ({ productId: goods.named('烟台红富士苹果')!.id }),
  },
  'integral/index?walletType=ORDINARY': 'merchant',
  'integral/index?walletType=SCORECARD': 'franchise',
  'integral/withdraw?walletType=ORDINARY': 'merchant',
  'integral/result?walletType=ORDINARY': 'merchant',
  'integral/list': 'franchise',
  'integral/paymentList': 'merchant',
})
