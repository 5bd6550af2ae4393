import { computed, reactive } from 'vue'
import { toast, useKept } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { shopOrdersApi } from '@/common/api/shopOrders'
import { dataOf } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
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
  const form = useKept('shipment', { courier: isSent ? '' : getStored('lastCourier'), numbers: '' })
  const found = reactive({ couriers: [] as { value: string; text: string }[], failed: false })

  /** Whoever changes the parcels has to see them: what he sends takes their place. */
  let knowsFormer = !isSent || form.value.numbers !== ''

  async function load() {
    found.failed = false
    const asksFormer = !knowsFormer
    const [couriers, former] = await Promise.all([
      dataOf(api.listLogisticsCompanies()),
      asksFormer ? dataOf(api.queryShipNumber({ orderId })) : undefined,
    ])
    found.couriers = (couriers ?? []).map(({ id, name }) => ({ value: String(id), text: name }))
    found.failed = !couriers || (asksFormer && !former)
    if (!former) return
    knowsFormer = true
    const { id, emsName, shipNumber } = former
    const courier =
      found.couriers.find(({ text }) => text === emsName) ??
      found.couriers.find(({ value }) => value === String(id))
    form.value = { courier: courier?.value ?? '', numbers: shipNumber ?? '' }
  }

  const courier = computed(() => found.couriers.find(({ value }) => value === form.value.courier))

  /** An answer was lost: the shipment may have been written down all the same. */
  let isUnsure = false
  async function isWritten(emsNum: string) {
    const now = await dataOf(api.queryShipNumber({ orderId }))
    return now?.shipNumber === emsNum && now.emsName === courier.value?.text
  }

  const submit = useSubmit(async () => {
    if (!knowsFormer) {
      await load()
      return toast(knowsFormer ? '请核对物流单号' : '加载失败，请稍后重试')
    }
    const emsNum = form.value.numbers.trim()
    if (!courier.value) return toast('请选择物流')
    if (!emsNum) return toast('请填写单号')
    const { value: emsId } = courier.value
    const reply = isSent
      ? await api.updateOrderLogistics({ emsId, emsNum, orderDetailId: orderId })
      : await api.deliverOrder({ emsId, emsNum, orderId })
    isUnsure ||= !reply
    const isDone = reply?.success || (isUnsure && (await isWritten(emsNum)))
    if (isDone && !reply?.success) void toast(isSent ? '修改成功' : '发货成功')
    else if (reply) void toast(reply.message)
    if (!isDone) return
    setStored('lastCourier', emsId)
    await onDone()
  })

  const write = (change: Partial<typeof form.value>) => void (form.value = { ...form.value, ...change })

  return reactive({ form, found, courier, write, load, submit })
}
