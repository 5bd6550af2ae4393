import { inject, type InjectionKey } from 'vue'
import { createNavigation } from './navigation'
import { createHttplive } from './requests/httplive'
import { createMallRequests } from './requests/mall'
import { createMealRequest } from './requests/mealCoupon'
import { createPortalRequest } from './requests/portal'
import { createStore } from './store'

export type Services = ReturnType<typeof createServices>

/** What the app offers its pages. The running version is the one that an update would replace. */
export function createServices(running?: { SDKVN: string }) {
  const $store = createStore()
  const $common = createNavigation(running)
  return {
    $store,
    $common,
    ...createMallRequests($store, $common),
    $wxhttps: createPortalRequest($common),
    httplive: createHttplive($common),
    mealCouponPost: createMealRequest($common),
  }
}

/**
 * A native-rendered page owns its services: no other page's navigation or loading flag touches it, and no update
 * holds it up. It shares the app's store.
 */
export const createPageServices = ({ $store }: Services): Services => ({
  ...createServices({ SDKVN: '' }),
  $store,
})

export const servicesKey: InjectionKey<Services> = Symbol('services')

/** The services of the running page. A module that is no component takes them as an argument. */
export function useApp(): Services {
  const services = inject(servicesKey)
  if (!services) throw new Error('useApp() is called outside the app')
  return services
}
