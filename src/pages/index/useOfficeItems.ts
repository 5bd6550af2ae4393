import { computed, reactive, ref, shallowRef } from 'vue'
import { onShow, toast } from '@/kit'
import { configApi, extendOf, type ConfigItem } from '@/common/api/configItems'
import { useApi } from '@/common/api/endpoint'
import { partsOf } from '@/common/lists'

const codes = ['INVITE_FRIENDS', 'MY_SERVICE', 'SINCERELY_INVITE', 'CUSTOMER_SERVICE_HOTLINE'] as const

/** An entry of the service menu. */
export interface Service extends ConfigItem {
  /** What it does beyond opening its page. */
  key: unknown
}

/** What the mall's office has set for the tab: banners, the service menu, hotlines. */
export function useOfficeItems() {
  const api = useApi(configApi)
  const items = shallowRef<ConfigItem[]>()
  const failed = ref(false)
  const of = (code: (typeof codes)[number]) => items.value?.filter(({ appCode }) => appCode === code) ?? []

  const services = () =>
    of('MY_SERVICE').flatMap((item): Service[] => {
      const extend = extendOf(item)
      // The app itself is offered on the mall's web site only.
      return extend && extend.onlynuymber !== 'xiazaiAPP' ? [{ ...item, key: extend.onlynuymber }] : []
    })
  const hotlines = (kind: number) =>
    of('CUSTOMER_SERVICE_HOTLINE').filter((item) => Number(extendOf(item)?.hotlinePhone) === kind)

  async function load() {
    failed.value = false
    const reply = await api.listByCode({ code: [...codes] })
    if (reply?.success) items.value = reply.data ?? []
    else {
      failed.value = true
      if (reply) void toast(reply.message)
    }
  }
  onShow(load)

  return reactive({
    /** Nothing until they have come. */
    services: computed(() => items.value && services()),
    failed,
    load,
    invitation: computed(() => of('INVITE_FRIENDS')[0]),
    investment: computed(() => of('SINCERELY_INVITE')[0]),
    /** Numbers for the whole country. */
    nationwide: computed(() => partsOf(hotlines(10)[0]?.content)),
    /** Lines for complaints, each with its name. */
    compliance: computed(() => hotlines(20)),
  })
}
