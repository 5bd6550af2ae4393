import { reviewStates, shopStates, type ReviewState } from '../../src/common/reviews'
import type { Shop } from '../records/catalogue/shops'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Decides on all documents that shops have submitted to the mall. */

function settle({ shops }: World, decision: Pick<Shop, 'state' | 'refusal'>) {
  const waiting = shops.all.filter(({ state }) => state === shopStates.inReview)
  for (const shop of waiting) Object.assign(shop, decision)
  return waiting.map(({ name }) => name).join('、') || '没有待审核的入驻申请'
}

addSwitches('商家入驻审核', [
  { label: '入驻申请通过', run: (world) => settle(world, { state: shopStates.open, refusal: '' }) },
  {
    label: '入驻申请不通过',
    ask: '原因',
    run: (world, reason) =>
      settle(world, { state: shopStates.refused, refusal: reason || '营业执照不清晰，请重新上传' }),
  },
])

addSwitches('店铺', [
  {
    label: '禁用或恢复店铺',
    ask: '店铺ID，不填为501',
    run({ shops }, id) {
      const shop = shops.byId(id || '501')
      if (!shop) return '没有这个店铺'
      shop.disabled = !shop.disabled
      return `${shop.name}：${shop.disabled ? '已禁用' : '已恢复'}`
    },
  },
])

type Kind = keyof World['shopReviews']

/** Approved shops get the tools of their new type. */
const becomes: Partial<Record<Kind, Shop['storeType']>> = { agreement: 2, factory: 3 }

function decide({ shopReviews, shops }: World, kind: Kind, status: ReviewState, reason?: string) {
  const decided = shopReviews[kind].decide(status, reason).map(({ shopId }) => shops.byId(shopId)!)
  const storeType = becomes[kind]
  if (status === reviewStates.approved && storeType) for (const shop of decided) shop.storeType = storeType
  return decided.map(({ name }) => name).join('、') || '没有待审核的申请'
}

const reviewOf = (what: string, kind: Kind, usual: string) => [
  { label: `${what}通过`, run: (world: World) => decide(world, kind, reviewStates.approved) },
  {
    label: `${what}不通过`,
    ask: '原因',
    run: (world: World, reason: string) => decide(world, kind, reviewStates.refused, reason || usual),
  },
]

addSwitches('加盟与厂家审核', [
  ...reviewOf('加盟协议审核', 'agreement', '签名不清晰，请重新签署'),
  ...reviewOf('厂家资料审核', 'factory', '开户许可证不清晰，请重新上传'),
  ...reviewOf('加盟店资料审核', 'store', '门头照片看不清招牌，请重新拍摄'),
])
