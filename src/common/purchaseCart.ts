import { toast } from '@/kit'
import { bindApi } from './api/endpoint'
import { purchasingApi } from './api/purchasing'
import type { Services } from './services'

/** Brings the number of lines in a franchise store's purchase cart into the store: purchase pages show it. */
export async function getPurchaseGoodsCartGetCount(services: Services, request: object) {
  const reply = await bindApi(purchasingApi, services).getPurchaseGoodsCartCount(request)
  if (reply.success) services.$store.setShoppingCartsNumber(reply.data)
  else void toast(reply.message)
}
