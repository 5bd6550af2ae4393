import { wait, type RequestData } from '@/kit'
import { quiet } from './api/endpoint'
import { responseOf } from './reply'
import type { Services } from './services'

/**
 * In ms. Before a purchase, the app reads again what may have changed: prices, addresses, the state of the order. These
 * requests never hold it up: after this time, the purchase continues with the data on the page.
 */
export const checkTimeout = 5000

/** Resolves to undefined when additional requests fail or take too long. */
export const withTimeout = <Result>(work: Promise<Result>, limit = wait(checkTimeout)) =>
  Promise.race([responseOf(work), limit])

type Request = (path: string, data: RequestData, options?: object) => unknown

const quietRequest =
  (request: Request): Request =>
  (path, data, options) =>
    request(path, data, { ...options, ...quiet })

/** The same services for additional requests, whose failures are not shown. */
export function quietly(services: Services): Services {
  const { $http, $http2, $wxhttps, httplive, mealCouponPost } = services
  const requests = Object.entries(httplive).map(([name, request]) => [name, quietRequest(request as Request)])
  return {
    ...services,
    $http: (path, method, data, options) => $http(path, method, data, { ...options, ...quiet }),
    $http2: (path, method, data, options) => $http2(path, method, data, { ...options, ...quiet }),
    $wxhttps: (path, method, data, options) => $wxhttps(path, method, data, { ...options, ...quiet }),
    mealCouponPost: (service, data, options) => mealCouponPost(service, data, { ...options, ...quiet }),
    httplive: Object.fromEntries(requests) as Services['httplive'],
  }
}
