import { computed, effectScope, shallowRef, watch } from 'vue'
import { hasInstalledPages, hasPhone, hasPrivacyConsent, frontmost, topPage } from '@/kit'
import { onUpdateNeeded } from '@/common/navigation'
import type { Services } from '@/common/services'
import { homePage } from './routes'

/**
 * Offers updates: once on the home tab, and whenever a page requires a newer version. Returns a function that stops it.
 */
export function offerUpdates(services: Services) {
  // A browser always loads the newest pages.
  if (!hasPhone()) return () => {}
  const needed = shallowRef(false)
  const isTurn = computed(() => {
    const page = topPage()
    return needed.value || (hasPrivacyConsent() && page?.route.path === homePage && frontmost.value === page)
  })
  const scope = effectScope()
  /** Never resolves when the app has ended in the meantime. */
  const turn = () =>
    new Promise<void>((begin) => {
      if (scope.active) scope.run(() => watch(isTurn, (isNow) => isNow && begin(), { immediate: true }))
    })

  let offering = false
  async function offer() {
    if (offering || !scope.active) return
    offering = true
    try {
      // New pages are kept once they have asked for updates. Users may not open the home tab before they leave.
      if (!(await hasInstalledPages())) await turn()
      const { getUpEditionInfo } = await import('./updates/getUpEditionInfo')
      await getUpEditionInfo(services, turn)
    } finally {
      offering = needed.value = false
    }
  }
  onUpdateNeeded(() => {
    needed.value = true
    void offer()
  })
  void offer()
  return () => scope.stop()
}
