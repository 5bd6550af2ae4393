import { toast } from '@/kit'
import { bindApi } from '../api/endpoint'
import { purchasingApi } from '../api/purchasing'
import { goodsKinds, type GoodsKind } from '../goods/goodsKinds'
import { responseOf } from '../reply'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'

let asked = 0

/** Brings the number of lines in a franchise store's purchase cart into the store: purchase pages show it. */
export async function getPurchaseGoodsCartGetCount(services: Services, kind: GoodsKind) {
  const { userId: id } = currentUser() ?? {}
  if (!id) return
  const ask = ++asked
  const { getPurchaseGoodsCartCount } = bindApi(purchasingApi, services)
  const reply = await responseOf(getPurchaseGoodsCartCount({ id, productType: goodsKinds[kind].cart }))
  // Each kind of goods has a cart of its own: the last one asked for is the one that is looked at.
  if (ask !== asked) return
  if (reply?.success) services.$store.setShoppingCartsNumber(reply.data)
  else if (reply) void toast(reply.message)
}
