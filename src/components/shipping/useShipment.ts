import { computed, reactive } from 'vue'
import { toast, usePageState } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Code } from '@/common/api/orders'
import { shopOrdersApi } from '@/common/api/shopOrders'
import { dataOf } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
import { pointAt } from '../forms/pointAt'
import { useSubmit } from '../useSubmit'

declare module '@/common/stored' {
  interface Stored {
    /** With whom the shop has sent its last parcel: most send all with one. */
    lastCourier: string
  }
}

export type Shipment = ReturnType<typeof useShipment>

/**
 * How an order is sent: with which courier, under which numbers. What has been typed outlives a reload.
 *
 *   const shipment = useShipment({ orderId, isSent: false }, () => leaveLater(navigateBack))
 *   onLoad(shipment.load)
 *   <ship-form :shipment="shipment" />
 *   <button class="form-btn" :disabled="shipment.submit.busy" @click="shipment.submit()">提交</button>
 */
export function useShipment(
  { orderId, isSent }: { orderId: string; /** Its parcels get other numbers. */ isSent: boolean },
  onDone: () => unknown,
) {
  const api = useApi(shopOrdersApi)
  /** What has been chosen and typed here. All else is as the order has it, whenever that comes. */
  const written = usePageState<{ courier?: string; numbers?: string }>('shipment', {})
  const found = reactive({
    couriers: [] as { value: string; text: string }[],
    /** How the order has been sent before. */
    former: undefined as { id: Code; emsName: string; shipNumber: string } | undefined,
    failed: false,
  })

  async function load() {
    found.failed = false
    const [couriers, former] = await Promise.all([
      dataOf(api.listLogisticsCompanies()),
      isSent ? dataOf(api.queryShipNumber({ orderId })) : undefined,
    ])
    // One without a name cannot be chosen.
    if (couriers)
      found.couriers = couriers.flatMap(({ id, name }) => (name ? { value: String(id), text: name } : []))
    if (former) found.former = former
    found.failed = !couriers || (isSent && !former)
  }

  const form = computed(() => {
    const { id, emsName, shipNumber } = found.former ?? {}
    const sentWith = found.couriers.find(({ text }) => text === emsName)?.value ?? String(id ?? '')
    return {
      courier: written.value.courier ?? (isSent ? sentWith : getStored('lastCourier')),
      numbers: written.value.numbers ?? shipNumber ?? '',
    }
  })
  /** Who changes some of the parcels has to see them all: what he sends takes their place. */
  const isKnown = computed(() => !isSent || Boolean(found.former))
  const courier = computed(() => found.couriers.find(({ value }) => value === form.value.courier))

  /** An answer was lost: the shipment may have been written down all the same. */
  let isUnsure = false
  async function isWritten(emsNum: string) {
    const now = await dataOf(api.queryShipNumber({ orderId }))
    return now?.emsName === courier.value?.text && tidy(now?.shipNumber) === tidy(emsNum)
  }

  let isDone = false
  const submit = useSubmit(async () => {
    // The page may take a moment to leave.
    if (isDone) return
    if (!isKnown.value) {
      await load()
      return toast(isKnown.value ? '请核对物流单号' : '加载失败，请稍后重试')
    }
    const emsNum = form.value.numbers.trim()
    if (!courier.value) return pointAt('courier', '请选择物流')
    if (!emsNum) return pointAt('numbers', '请填写单号')
    const { value: emsId } = courier.value
    const reply = isSent
      ? await api.updateOrderLogistics({ emsId, emsNum, orderDetailId: orderId })
      : await api.deliverOrder({ emsId, emsNum, orderId })
    isUnsure ||= !reply
    isDone = reply?.success || (isUnsure && (await isWritten(emsNum)))
    if (isDone && !reply?.success) void toast(isSent ? '修改成功' : '发货成功')
    else if (reply) void toast(reply.message)
    if (!isDone) return
    setStored('lastCourier', emsId)
    await onDone()
  })

  const write = (change: typeof written.value) => void (written.value = { ...written.value, ...change })

  return reactive({ form, found, isKnown, courier, write, load, submit })
}

/** The numbers of several parcels, without the blanks between them. */
const tidy = (numbers = '') =>
  numbers
    .split('#')
    .map((number) => number.trim())
    .filter(Boolean)
    .join('#')
