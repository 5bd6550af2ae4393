/*
 * Lets the mall approve or refuse goods: `review` collects the waiting ones, applies the given
 * decision and returns their names as the message.
 */
import type { Goods } from '../records/catalogue/goods'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Decides on all goods waiting for the mall's review. */
function review({ goods }: World, decide: (goods: Goods) => void) {
  // Collected before deciding, because the decision changes the very `state` that is tested here.
  const waiting = goods.all.filter(({ state }) => state === 'review')
  waiting.forEach(decide)
  return waiting.length ? waiting.map(({ name }) => name).join('、') : '没有待审核的商品'
}

addSwitches('商品审核', [
  {
    label: '商品审核通过',
    run: (world) =>
      review(world, (goods) => {
        // Approved goods with a later start wait as `coming`.
        goods.state = goods.startsLater ? 'coming' : 'selling'
        goods.refusal = undefined
      }),
  },
  {
    label: '商品审核不通过',
    ask: '原因',
    run: (world, reason) =>
      review(world, (goods) => {
        goods.state = 'refused'
        goods.refusal = reason || '商品图片不清晰，请重新上传'
      }),
  },
])
