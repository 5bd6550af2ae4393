import type { Shop } from '../records/catalogue/shops'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** The mall decides on all applications for shops that wait for it. */
function review({ shops }: World, decision: Pick<Shop, 'state' | 'refusal'>) {
  const waiting = shops.all.filter(({ state }) => state === 1)
  for (const shop of waiting) Object.assign(shop, decision)
  return waiting.map(({ name }) => name).join('、') || '没有待审核的入驻申请'
}

addSwitches('商家入驻审核', [
  { label: '入驻申请通过', run: (world) => review(world, { state: 2, refusal: '' }) },
  {
    label: '入驻申请不通过',
    ask: '原因',
    run: (world, reason) => review(world, { state: 3, refusal: reason || '营业执照不清晰，请重新上传' }),
  },
])
