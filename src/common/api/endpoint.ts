import { jsonType } from '@/kit'
import type { MallOptions } from '../requests/mall'
import type { SendOptions } from '../requests/httplive'
import type { MealOptions } from '../requests/mealCoupon'
import { useApp, type Services } from '../services'

/**
 * The API catalogue: each area names its requests in a file of its own, with the types of what is sent and what
 * comes back, and a page calls them by name:
 *
 *   export const cartApi = {
 *     listCart: mall<CartShop[]>('/api/shopcart/list'),
 *     removeLines: mall<null, { ids: string }>('/api/shopcart/remove'),
 *   }
 *   const api = useApi(cartApi)
 *   const reply = await api.listCart()
 */
type Endpoint = (services: Services) => (...body: never[]) => Promise<unknown>

type Bound<Catalogue extends Record<string, Endpoint>> = {
  [Name in keyof Catalogue]: ReturnType<Catalogue[Name]>
}

export function bindApi<Catalogue extends Record<string, Endpoint>>(
  catalogue: Catalogue,
  services: Services,
) {
  return Object.fromEntries(
    Object.entries(catalogue).map(([name, endpoint]) => [name, endpoint(services)]),
  ) as Bound<Catalogue>
}

export const useApi = <Catalogue extends Record<string, Endpoint>>(catalogue: Catalogue) =>
  bindApi(catalogue, useApp())

/** A record of fields; for a few operations a bare text. Without a type, the request carries nothing. */
type Sendable = object | string | void

export const json = { contentType: jsonType }

/** The mall's server through `$http`: gives the reply's envelope, or nothing when none came. */
export const mall =
  <Data, Sent extends Sendable = void>(path: string, options: MallOptions & { method?: string } = {}) =>
  ({ $http }: Services) =>
  async (body: Sent) =>
    (await $http<Data>(path, options.method ?? 'POST', body || undefined, options))?.data

/** The same through `$http2`, which says nothing when no answer comes: the page shows it. */
export const mall2 =
  <Data, Sent extends Sendable = void>(path: string, options: MallOptions & { method?: string } = {}) =>
  ({ $http2 }: Services) =>
  async (body: Sent) =>
    (await $http2<Data>(path, options.method ?? 'POST', body || undefined, options))?.data

/** The mall's server through `apiPost`: gives the reply's envelope and fails when none came. */
export const post =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.post<Data>(path, body || undefined, options)

/** Live rooms and short videos through `$wxhttps`: the envelope, or nothing when the portal refused. */
export const portal =
  <Data, Sent extends Sendable = void>(path: string, options: MallOptions & { method?: string } = {}) =>
  ({ $wxhttps }: Services) =>
  async (body: Sent) =>
    (await $wxhttps<Data>(path, options.method ?? 'POST', body || undefined, options))?.data

export const promotion =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.promotionPost<Data>(path, body || undefined, options)

export const scanOrder =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.scanOrderPost<Data>(path, body || undefined, options)

export const meal =
  <Data, Sent extends Sendable = void>(service: string, options?: MealOptions) =>
  ({ mealCouponPost }: Services) =>
  (body: Sent) =>
    mealCouponPost<Data>(service, body || undefined, options)

/** The middle platform: gives the payload alone. */
export const platform =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.postZT<Data>(path, body || undefined, options)
