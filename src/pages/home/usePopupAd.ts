import { onReady, showLayer } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { homeApi, type PopupAd } from '@/common/api/home'
import { readDate } from '@/common/dates'
import { openLinkItem } from '@/common/links'
import { Told } from '@/common/reply'
import { useApp } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import type { ShowPopup } from './usePopupTurns'

/** An ad may greet once a launch. One that was only waved away comes again with the next home tab. */
export function usePopupAd(popup: ShowPopup) {
  const api = useApi(homeApi)
  const app = useApp()

  onReady(async () => {
    if (getStored('hasCalledGetadpopup') === true) return
    try {
      const { code, data: ad } = await api.getPopupAd()
      if (String(code) === '200' && ad && isRunning(ad)) setTimeout(() => popup('ad', () => show(ad)), 1000)
    } catch (error) {
      if (!(error instanceof Told)) throw error
    }
  })

  async function show(ad: PopupAd) {
    const answer = await showLayer(() => import('./advertisement.vue'), { data: ad }, 'away')
    if (answer !== 'away') setStored('hasCalledGetadpopup', true)
    if (answer === 'open') await openLinkItem(app, ad)
  }
}

function isRunning({ startTime, endTime }: PopupAd) {
  const [start, end] = [readDate(startTime), readDate(endTime)]
  const now = new Date()
  return Boolean(start && end && start <= now && now <= end)
}
