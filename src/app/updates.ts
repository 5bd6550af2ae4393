import { hasPhone, hasPrivacyConsent, topPage } from '@/kit'
import { onUpdateNeeded } from '@/common/navigation'
import type { Services } from '@/common/services'
import { entryPage, homePage } from './routes'

/** Offers newer versions: at the home tab, once the slides at the start are over, and wherever a page waits for one. */
export function offerUpdates(services: Services) {
  // A browser has the newest pages as they are.
  if (!hasPhone()) return
  let offering = false
  async function offer() {
    if (offering) return
    offering = true
    try {
      const { getUpEditionInfo } = await import('@/app/updates/getUpEditionInfo')
      await getUpEditionInfo(services)
    } finally {
      offering = false
    }
  }
  onUpdateNeeded(() => void offer())

  if (!hasPrivacyConsent()) return
  const first = topPage()
  if (first?.route.path === homePage) void offer()
  if (first?.route.path !== entryPage) return
  const begin = () => {
    first.listeners.hide.delete(begin)
    void offer()
  }
  first.listeners.hide.add(begin)
}
