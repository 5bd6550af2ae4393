import { jsonType } from '@/kit'
import type { Success } from '../reply'
import type { SendOptions, SendRequest } from '../requests/httplive'
import type { EnvelopeRequest, MallOptions } from '../requests/mall'
import type { MealOptions } from '../requests/mealCoupon'
import { portalCodes, type PortalRequest } from '../requests/portal'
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
export const withLoading = { showLoading: true }
/**
 * For a record that a user may not have yet, such as a bank card: an empty success and a refusal both give a success
 * without data. No response and an ended sign-in remain failures.
 */
export const optional = { optional: true }
/** Names the user to the portal by his live account, in these fields. */
export const accountIdAs = (...fields: string[]) => ({
  userFields: ({ accountId }: LiveAccount) => Object.fromEntries(fields.map((field) => [field, accountId])),
})
export const withAccountId = accountIdAs('accountId')

const envelopeEndpoint =
  <Options extends MallOptions>(of: (services: Services) => EnvelopeRequest<Options>) =>
  <Data, Sent extends Sendable = void>(path: string, options?: Options & { method?: string }) =>
  (services: Services) =>
  async (body: Sent) =>
    (await of(services)<Data>(path, options?.method ?? 'POST', body || undefined, options))?.data

const idempotentEndpoint =
  <Options extends MallOptions>(of: (services: Services) => EnvelopeRequest<Options>) =>
  <Data, Sent extends object>(path: string, options = {} as Options) =>
  (services: Services) =>
  async (body: Sent, idempotencyKey: string) =>
    (await of(services)<Data>(path, 'POST', body, { ...options, idempotencyKey }))?.data

/** These give the reply's envelope, or nothing when none came. The mall's server: */
export const mall = envelopeEndpoint(({ $http }) => $http)
/**
 * The same, sent again with its key: the server finds what it has done before. For `useOnce`, `useSubmitOnce` and
 * `useOrderOnce`, as are those of the other servers.
 */
export const mallOnce = idempotentEndpoint(({ $http }) => $http)
/** The same as `mall`, but no text says that no answer came: the page shows it. */
export const mall2 = envelopeEndpoint(({ $http2 }) => $http2)
/** The same, sent again with its key. */
export const mall2Once = idempotentEndpoint(({ $http2 }) => $http2)
const onlyCode200 =
  ({ $wxhttps }: Services): PortalRequest =>
  (path, method, data, options) =>
    $wxhttps(path, method, data, { successCodes: [200], ...options })

/**
 * Live rooms and short videos. Refusals have already been shown to the user. Only the code 200 is a success: 8100 and
 * 8011 are refusals too, so that nothing counts as done that the server has not done. A request for which these codes
 * have a meaning of their own takes the option `withPortalCodes`, and its caller reads `reply.code`.
 */
export const portal = envelopeEndpoint(onlyCode200)
/** The same, sent again with its key. */
export const portalOnce = idempotentEndpoint(onlyCode200)
export const withPortalCodes = { successCodes: portalCodes }

const throwingEndpoint =
  (of: (services: Services) => SendRequest) =>
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  (services: Services) =>
  (body: Sent) =>
    of(services)<Data>(path, body || undefined, options)

/** These give the reply's envelope, and fail with `ReportedError` when none came. The mall's server: */
export const post = throwingEndpoint(({ httplive }) => httplive.post)
/** The same, sent again with its key. */
export const postOnce =
  <Data, Sent extends object>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent, idempotencyKey: string) =>
    httplive.post<Data>(path, body, { ...options, idempotencyKey })
export const scanOrder = throwingEndpoint(({ httplive }) => httplive.scanOrderPost)
export const promotion = throwingEndpoint(({ httplive }) => httplive.promotionPost)

interface MarketOptions extends SendOptions {
  /** Fields that name the user. They come from his sign-in, never from a page or its address. */
  userFields?: (user: MarketUser) => object
}
const withUserId = ({ id }: MarketUser) => ({ userId: id })
/** Of requests that need him to be signed in and do not name him. */
export const withoutUserId = { userFields: () => ({}) }

/** The promotion market's server, for what it does for one of its users: he is signed in there first. */
export const market =
  <Data, Sent extends object | void = void>(
    path: string,
    { userFields = withUserId, ...options }: MarketOptions = {},
  ) =>
  (services: Services) =>
  async (body: Sent) =>
    services.httplive.promotionPost<Data>(
      path,
      { ...userFields(await marketUser(services)), ...body },
      options,
    )

/** The same, sent again with its key. */
export const marketOnce =
  <Data, Sent extends object>(path: string, { userFields = withUserId, ...options }: MarketOptions = {}) =>
  (services: Services) =>
  async (wish: Sent, idempotencyKey: string) =>
    services.httplive.promotionPost<Data>(
      path,
      { ...userFields(await marketUser(services)), ...wish },
      { write: true, ...options, idempotencyKey },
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
export const agent = throwingEndpoint(({ httplive }) => httplive.postDornik)
export const agentPing = throwingEndpoint(({ httplive }) => httplive.postDornikPing)
/** The partner who issues shopping vouchers. */
export const partner = throwingEndpoint(({ httplive }) => httplive.postVor)

/** The middle platform gives the payload alone, and fails when it refuses. */
export const platform =
  <Data, Sent extends Sendable = void>(path: string, options?: SendOptions) =>
  ({ httplive }: Services) =>
  (body: Sent) =>
    httplive.postZT<Data>(path, body || undefined, options)

/**
 * The server of the restaurants, where an operation's name takes the place of a path: gives an envelope, and fails when
 * it refuses, with the refusal in `ReportedError`.
 */
export const meal =
  <Data, Sent extends Sendable = void>(service: string, options?: MealOptions) =>
  ({ mealCouponPost }: Services) =>
  async (body: Sent, idempotencyKey?: string): Promise<Success<Data>> => ({
    code: 200,
    success: true,
    message: '',
    data: await mealCouponPost<Data>(service, body || undefined, { ...options, idempotencyKey }),
  })
/** The page shows why nothing has come: no notice says it too. */
export const quiet = { quiet: true }
