import { wait } from '@/kit'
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

/** The same services for additional requests to the mall, whose failures are not shown. */
export const quietly = (services: Services): Services => ({
  ...services,
  $http: (path, method, data, options) => services.$http(path, method, data, { ...options, ...quiet }),
  $http2: (path, method, data, options) => services.$http2(path, method, data, { ...options, ...quiet }),
  httplive: {
    ...services.httplive,
    post: (path, data, options) => services.httplive.post(path, data, { ...options, ...quiet }),
  },
})
