import { inject, type InjectionKey } from 'vue'
import type { Page } from '@/kit'
import { createNavigation } from './navigation'
import { showOfflinePage } from './offlinePage'
import { createHttplive } from './requests/httplive'
import type { RequestListener } from './requests/listener'
import { createMallRequests } from './requests/mall'
import { createMealRequest } from './requests/mealCoupon'
import { createPortalRequest } from './requests/portal'
import { createStore } from './store'

export interface Services extends ReturnType<typeof createServices> {
  /** The page that uses the services. Questions belong to it. */
  page?: Page
}

/** The services that pages use. `running` is the version to compare with updates. */
export function createServices(running?: { SDKVN: string }, $store = createStore()) {
  const $common = createNavigation($store, running)
  const listener: RequestListener = {
    signInEnded: (token) => void $common.signInAgain(token),
    signInRequired: (page) => void $common.signInFor(page),
    noResponse: () => void showOfflinePage($common),
  }
  const mallRequests = createMallRequests($store, listener)
  return {
    $store,
    $common,
    ...mallRequests,
    $wxhttps: createPortalRequest(listener),
    httplive: createHttplive(listener),
    mealCouponPost: createMealRequest(listener, mallRequests.$http),
  }
}

/**
 * Services of a page declared as `native`: it has its own navigation, and works in outdated versions. It shares the
 * app's store.
 */
export const createPageServices = ({ $store }: Services) => createServices({ SDKVN: '' }, $store)

export const servicesKey: InjectionKey<Services> = Symbol('services')

/** The services of the current page. Modules outside components receive them as an argument. */
export function useApp(): Services {
  const services = inject(servicesKey)
  if (!services) throw new Error('useApp() is called outside the app')
  return services
}
