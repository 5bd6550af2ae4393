import { reactive, shallowRef, watch, type ShallowRef } from 'vue'
import { toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { homeApi, type Company, type DecorationArea, type FlashSale, type HomeLink } from '@/common/api/home'
import { readDate } from '@/common/dates'
import { resultOf, type ApiResponse } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** What the home tab showed last: it opens with that while the new answers are on their way. */
    homeShown: { navigation?: HomeLink[]; banners?: HomeLink[]; areas?: DecorationArea[] }
  }
}

/**
 * What the mall's office puts on the home tab. All parts are asked for at once, and each fills when its own
 * answer comes; until then it is undefined. One whose next answer fails keeps what it shows.
 */
export function useHomeContent() {
  const api = useApi(homeApi)
  const shown = getStored('homeShown') || {}
  const navigation = shallowRef(shown.navigation)
  const banners = shallowRef(shown.banners)
  const areas = shallowRef(shown.areas)
  watch([navigation, banners, areas], ([navigation, banners, areas]) =>
    setStored('homeShown', { navigation, banners, areas }),
  )
  const companies = shallowRef<Company[]>([])
  const flashSale = shallowRef<FlashSale | null>()

  async function fill<Row>(part: ShallowRef<Row[] | undefined>, asked: ApiResponse<Row[] | null>) {
    const { reply } = await resultOf(asked)
    part.value = (reply ? reply.data : part.value) ?? []
  }

  return reactive({
    navigation,
    banners,
    areas,
    companies,
    flashSale,

    askLinks: () =>
      Promise.all([
        fill(navigation, api.listNavigation({ type: '68', count: '20' })),
        fill(banners, api.listLinks({ type: 7 })),
      ]),
    askAreas: () => fill(areas, api.listDecorationAreas()),
    async askFlashSale() {
      const { reply } = await resultOf(api.getFlashSale())
      const sale = reply ? reply.data : flashSale.value
      flashSale.value = sale && isOn(sale) ? sale : null
    },
    async askCompanies() {
      const reply = await api.listCompanies()
      if (reply?.success) companies.value = reply.data
      else if (reply) void toast(reply.message)
    },
  })
}

/** A sale without goods is none, and so is one that has ended. */
function isOn({ activityProductInfoList, countDown }: FlashSale) {
  const end = readDate(countDown)
  return Boolean(activityProductInfoList?.length) && !(end && end.getTime() <= Date.now())
}
