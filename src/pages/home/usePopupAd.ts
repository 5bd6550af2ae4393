import { openLayer, onReady, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { homeApi, type PopupAd } from '@/common/api/home'
import { readDate } from '@/common/dates'
import { openLinkItem } from '@/common/links'
import { dataOf } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { useApp } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import type { ShowPopup } from './usePopupQueue'

/** Shows a popup ad once per launch. After a tap outside the ad, it appears again with the next home tab. */
export function usePopupAd(popup: ShowPopup) {
  const page = usePage()
  const api = useApi(homeApi)
  const app = useApp()

  onReady(async () => {
    if (getStored('hasCalledGetadpopup') === true) return
    const ad = await dataOf(api.getPopupAd())
    if (!ad || !isRunning(ad)) return
    const { default: Advertisement } = await import('./advertisement.vue')
    const show = () => openLayer(page, Advertisement, { data: ad }, 'away')
    setTimeout(async () => {
      // Without its picture, the ad would be an empty window.
      if (await isPictureLoaded(ad.img)) popup('ad', async () => follow(ad, await show()))
    }, 1000)
  })

  async function follow(ad: PopupAd, answer: 'open' | 'close' | 'away') {
    if (answer !== 'away') setStored('hasCalledGetadpopup', true)
    if (answer === 'open') await openLinkItem(app, ad)
  }
}

async function isPictureLoaded(src: string) {
  try {
    await Object.assign(new Image(), { src }).decode()
    return true
  } catch {
    return false
  }
}

function isRunning({ startTime, endTime }: PopupAd) {
  const [start, end] = [readDate(startTime), readDate(endTime)]
  const now = serverNow()
  return Boolean(start && end && +start <= now && now <= +end)
}
