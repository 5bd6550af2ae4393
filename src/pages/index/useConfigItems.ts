import { computed, reactive, ref, shallowRef } from 'vue'
import { onShow, toast } from '@/kit'
import { configApi, extendOf, type ConfigItem } from '@/common/api/configItems'
import { useApi } from '@/common/api/endpoint'
import { partsOf } from '@/common/lists'

const codes = ['INVITE_FRIENDS', 'MY_SERVICE', 'SINCERELY_INVITE', 'CUSTOMER_SERVICE_HOTLINE'] as const

/** An entry of the service menu. */
export interface Service extends ConfigItem {
  /** Selects a special action. Other entries just open their page. */
  key: unknown
}

/** The configurable content of the tab: banners, service menu and hotlines. */
export function useConfigItems() {
  const api = useApi(configApi)
  const items = shallowRef<ConfigItem[]>()
  const failed = ref(false)
  const of = (code: (typeof codes)[number]) => items.value?.filter(({ appCode }) => appCode === code) ?? []

  const services = () =>
    of('MY_SERVICE').flatMap((item): Service[] => {
      const extend = extendOf(item)
      // The app download is only offered on the mall's website.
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
    /** Undefined until loaded. */
    services: computed(() => items.value && services()),
    failed,
    load,
    invitation: computed(() => of('INVITE_FRIENDS')[0]),
    investment: computed(() => of('SINCERELY_INVITE')[0]),
    /** Nationwide phone numbers. */
    nationwide: computed(() => partsOf(hotlines(10)[0]?.content)),
    /** Hotlines for complaints, each with a name. */
    compliance: computed(() => hotlines(20)),
  })
}
