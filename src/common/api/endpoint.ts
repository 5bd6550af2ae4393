import { jsonType } from '@/kit'
import type { Agreement } from '../reply'
import type { SendOptions, SendRequest } from '../requests/httplive'
import type { AnsweringRequest, MallOptions } from '../requests/mall'
import type { MealOptions } from '../requests/mealCoupon'
import { useApp, type Services } from '../services'
import { marketUser, type MarketUser } from '../signIn/marketSignIn'
import type { LiveAccount } from '../signIn/user'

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
/** Covers the page until the answer, for what a button does. */
export const masked = { showLoading: true }
/** Names the user to the portal by his live account, in these fields. */
export const me = (...fields: string[]) => ({
  own: ({ accountId }: LiveAccount) => Object.fromEntries(fields.map((field) => [field, accountId])),
})
export const mine = me('accountId')

const answered =
  <Options extends MallOptions>(of: (services: Services) => AnsweringRequest<Options>) =>
  <Data, Sent extends Sendable = void>(path: string, options?: Options & { method?: string }) =>
  (services: Services) =>
  async (body: Sent) =>
    (await of(services)<Data>(path, options?.method ?? 'POST', body || undefined, options))?.data

const answeredOnce =
  <Options extends MallOptions>(of: (services: Services) => AnsweringRequest<Options>) =>
  <Data, Sent extends object>(path: string, options = {} as Options) =>
  (services: Services) =>
  async (body: Sent, onceKey: string) =>
    (await of(services)<Data>(path, 'POST', body, { ...options, onceKey }))?.data

/** These give the reply's envelope, or nothing when none came. The mall's server: */
export const mall = answered(({ $http }) => $http)
/**
 * The same, sent again with its key: the server finds what it has done before. For `useOnce`, `useSubmitOnce` and
 * `useOrderOnce`, as are those of the other servers.
 */
export const mallOnce = answeredOnce(({ $http }) => $http)
/** The same as `mall`, but no text says that no answer came: the page shows it. */
export const mall2 = answered(({ $http2 }) => $http2)
/** The same, sent again with its key. */
export const mall2Once = answeredOnce(({ $http2 }) => $http2)
/** Live rooms and short videos. Of a refusal the user has been told. */
export const portal = answered(({ $wxhttps }) => $wxhttps)
/** The same, sent again with its key. */
export const portalOnce = answeredOnce(({ $wxhttps }) => $wxhttps)

const failing =
  (of: (services: Services) => SendRequest) =>
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  (services: Services) =>
  (body: Sent) =>
    of(services)<Data>(path, body || undefined, options)

/** These give the reply's envelope, and fail with `Told` when none came. The mall's server: */
export const post = failing(({ httplive }) => httplive.post)
/** The same, sent again with its key. */
export const postOnce =
  <Data, Sent extends object>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent, onceKey: string) =>
    httplive.post<Data>(path, body, { ...options, onceKey })
export const scanOrder = failing(({ httplive }) => httplive.scanOrderPost)
export const promotion = failing(({ httplive }) => httplive.promotionPost)

interface MarketOptions extends SendOptions {
  /** Fields that name the user. They come from his sign-in, never from a page or its address. */
  own?: (user: MarketUser) => object
}
const byId = ({ id }: MarketUser) => ({ userId: id })
/** Of requests that need him to be signed in and do not name him. */
export const nameless = { own: () => ({}) }

/** The promotion market's server, for what it does for one of its users: he is signed in there first. */
export const market =
  <Data, Sent extends object | void = void>(path: string, { own = byId, ...options }: MarketOptions = {}) =>
  (services: Services) =>
  async (body: Sent) =>
    services.httplive.promotionPost<Data>(path, { ...own(await marketUser(services)), ...body }, options)

/** The same, sent again with its key. */
export const marketOnce =
  <Data, Sent extends object>(path: string, { own = byId, ...options }: MarketOptions = {}) =>
  (services: Services) =>
  async (wish: Sent, onceKey: string) =>
    services.httplive.promotionPost<Data>(
      path,
      { ...own(await marketUser(services)), ...wish },
      { write: true, ...options, onceKey },
    )

/** The market's second server, for figures of its agents. Who asks is signed in to the market first. */
export const promotionProxy =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  (services: Services) =>
  async (body: Sent) => {
    await marketUser(services)
    return services.httplive.promotionProxyPost<Data>(path, body || undefined, options)
  }
/** The agent programme, on its two servers. */
export const agent = failing(({ httplive }) => httplive.postDornik)
export const agentPing = failing(({ httplive }) => httplive.postDornikPing)
/** The partner who issues shopping vouchers. */
export const partner = failing(({ httplive }) => httplive.postVor)

/** The middle platform gives the payload alone, and fails when it refuses. */
export const platform =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.postZT<Data>(path, body || undefined, options)

/**
 * The server of the restaurants, where an operation's name takes the place of a path: gives an envelope, and fails when
 * it refuses, with the refusal in `Told`.
 */
export const meal =
  <Data, Sent extends Sendable = void>(service: string, options?: MealOptions) =>
  ({ mealCouponPost }: Services) =>
  async (body: Sent, onceKey?: string): Promise<Agreement<Data>> => ({
    code: 200,
    success: true,
    message: '',
    data: await mealCouponPost<Data>(service, body || undefined, { ...options, onceKey }),
  })
/** The page shows why nothing has come: no notice says it too. */
export const quiet = { quiet: true }
