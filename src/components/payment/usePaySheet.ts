import { computed, ref, shallowRef } from 'vue'
import { toast } from '@/kit'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import { responseOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { channelNames } from './channels'
import { unifiedPay, type PayChannel, type PayWay } from './payWays'

/** What a sheet shows of a bill: its price, the ways to pay it, and the one that is chosen. */
export function usePaySheet() {
  const services = useApp()
  const show = ref(false)
  const price = ref<Yuan>(0)
  const way = shallowRef(unifiedPay()(services))
  const channels = shallowRef<PayChannel[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const chosen = shallowRef<PayChannel>()

  async function load() {
    const asked = way.value
    state.value = 'loading'
    const offered = await responseOf(asked.list())
    if (asked !== way.value) return
    // One without its code cannot be paid by.
    const usable = offered?.filter(({ code, open }) => code !== undefined || open)
    channels.value = (usable ?? []).map((channel) => ({
      ...channel,
      id: channel.id || String(channel.code),
      name: channel.name || channelNames[channel.icon],
    }))
    chosen.value ??= channels.value.find(({ suggested }) => suggested)
    state.value = offered && (usable?.length || !offered.length) ? 'ready' : 'failed'
  }

  /** The mall's way, with the channels of the shop, unless given. */
  function open(due: Yuan, payWay: PayWay = unifiedPay()) {
    way.value = payWay(services)
    price.value = due
    chosen.value = undefined
    show.value = true
    return load()
  }
  const close = () => void (show.value = false)

  function choose(channel: PayChannel) {
    if (channel.refusal) return void toast(channel.refusal)
    if (!channel.open) return void (chosen.value = channel)
    close()
    void channel.open()
  }

  return {
    show,
    price,
    way,
    channels,
    state,
    chosen,
    none: computed(() => way.value.none ?? '该店铺暂无可用的支付方式'),
    words: computed(() => way.value.words ?? { title: '确认支付', pay: '去支付' }),
    load,
    open,
    close,
    choose,
    isTooShort: ({ available }: PayChannel) =>
      available !== undefined && decimalMath.compare(available, price.value) < 0,
  }
}
