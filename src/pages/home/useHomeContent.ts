import { reactive, shallowRef, watch, type ShallowRef } from 'vue'
import { toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { homeApi, type Company, type DecorationArea, type FlashSale, type HomeLink } from '@/common/api/home'
import { resultOf, type ApiResponse } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** The last content of the home tab, shown until the new responses arrive. */
    homeShown: { navigation?: HomeLink[]; banners?: HomeLink[]; areas?: DecorationArea[] }
  }
}

/**
 * The configurable content of the home tab. All sections are requested in parallel and undefined until loaded. When a
 * reload fails, a section keeps its content.
 */
export function useHomeContent() {
  const api = useApi(homeApi)
  const saved = getStored('homeShown') || {}
  const navigation = shallowRef(saved.navigation)
  const banners = shallowRef(saved.banners)
  const areas = shallowRef(saved.areas)
  watch([navigation, banners, areas], ([navigation, banners, areas]) =>
    setStored('homeShown', { navigation, banners, areas }),
  )
  const companies = shallowRef<Company[]>([])
  const flashSale = shallowRef<FlashSale | null>()

  async function fill<Row>(part: ShallowRef<Row[] | undefined>, response: ApiResponse<Row[] | null>) {
    const { reply } = await resultOf(response)
    part.value = (reply ? reply.data : part.value) ?? []
  }

  return reactive({
    navigation,
    banners,
    areas,
    companies,
    flashSale,

    loadLinks: () =>
      Promise.all([
        fill(navigation, api.listNavigation({ type: '68', count: '20' })),
        fill(banners, api.listLinks({ type: 7 })),
      ]),
    loadAreas: () => fill(areas, api.listDecorationAreas()),
    async loadFlashSale() {
      const { reply } = await resultOf(api.getFlashSale())
      const sale = reply ? reply.data : flashSale.value
      flashSale.value = sale?.activityProductInfoList?.length ? sale : null
    },
    async loadCompanies() {
      const reply = await api.listCompanies()
      if (reply?.success) companies.value = reply.data
      else if (reply) void toast(reply.message)
    },
  })
}
