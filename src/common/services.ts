import { inject, type InjectionKey } from 'vue'
import { createNavigation } from './navigation'
import { createHttplive } from './requests/httplive'
import { createMallRequests } from './requests/mall'
import { createMealRequest } from './requests/mealCoupon'
import { createPortalRequest } from './requests/portal'
import { createStore } from './store'

export type Services = ReturnType<typeof createServices>

/** What the app offers its pages. */
export function createServices() {
  const $store = createStore()
  const $common = createNavigation()
  return {
    $store,
    $common,
    ...createMallRequests($store, $common),
    $wxhttps: createPortalRequest($common),
    httplive: createHttplive($common),
    mealCouponPost: createMealRequest($common),
  }
}

export const servicesKey: InjectionKey<Services> = Symbol('services')

/** The services of the running page. A module that is no component takes them as an argument. */
export function useApp(): Services {
  const services = inject(servicesKey)
  if (!services) throw new Error('useApp() is called outside the app')
  return services
}
