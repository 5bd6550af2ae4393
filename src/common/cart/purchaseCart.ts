import { toast } from '@/kit'
import { bindApi } from '../api/endpoint'
import { purchasingApi } from '../api/purchasing'
import { goodsKinds, type GoodsKind } from '../goods/goodsKinds'
import { responseOf } from '../reply'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'

let latestRequest = 0

/** Loads the number of lines in a franchise store's purchase cart into the store, for the purchase pages. */
export async function getPurchaseGoodsCartGetCount(services: Services, kind: GoodsKind) {
  const { userId: id } = currentUser() ?? {}
  if (!id) return
  const thisRequest = ++latestRequest
  const { getPurchaseGoodsCartCount } = bindApi(purchasingApi, services)
  const reply = await responseOf(getPurchaseGoodsCartCount({ id, productType: goodsKinds[kind].cart }))
  // Each kind of goods has its own cart. Only the response to the last request counts.
  if (thisRequest !== latestRequest) return
  if (reply?.success) services.$store.setShoppingCartsNumber(reply.data)
  else if (reply) void toast(reply.message)
}
