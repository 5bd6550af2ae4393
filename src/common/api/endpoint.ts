import { jsonType } from '@/kit'
import type { ApiEnvelope, Success } from '../reply'
import type { CallOptions } from '../requests/callServer'
import type { SendRequest, WriteOptions } from '../requests/httplive'
import type { EnvelopeRequest, MallOptions } from '../requests/mall'
import type { MealCouponUser, MealOptions } from '../requests/mealCoupon'
import type { PortalRequest } from '../requests/callPortal'
import { useApp, type Services } from '../services'
import { marketUser, marketUserForWrite, type MarketUser } from '../signIn/marketSignIn'
import type { LiveAccount } from '../signIn/user'

/**
 * The API catalogue. Each area declares its requests in a file of its own, with the types of request and response.
 * Pages call them by name:
 *
 *     export const cartApi = {
 *       getCartCount: mall<number, { userId: string }>(openPaths.cart.getCartCount),
 *     }
 *     const api = useApi(cartApi)
 *     const reply = await api.getCartCount({ userId })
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

/** An object of fields, or a plain string for a few operations. `void` sends no body. */
type Sendable = object | string | void

export const json = { contentType: jsonType }
/**
 * A request without an idempotency key. The compiler refuses it where a key is passed, such as in `useOnce` and
 * `sendOnce`.
 */
type Unkeyed<Sent, Reply> = (body: Sent, ...noKey: never[]) => Promise<Reply>

/** Covers the page with a loading indicator until the response arrives. For buttons. */
export const withLoading = { showLoading: true }
/** Sends the user's live account id in the given fields. */
export const accountIdAs = (...fields: string[]) => ({
  userFields: ({ accountId }: LiveAccount) => Object.fromEntries(fields.map((field) => [field, accountId])),
})
export const withAccountId = accountIdAs('accountId')

const envelopeEndpoint =
  <Options extends MallOptions>(of: (services: Services) => EnvelopeRequest<Options>) =>
  <Data, Sent extends Sendable = void>(path: string, options?: Options & { method?: string }) =>
  (services: Services): Unkeyed<Sent, ApiEnvelope<Data> | undefined> =>
  async (body) =>
    (await of(services)<Data>(path, options?.method ?? 'POST', body || undefined, options))?.data

const idempotentEndpoint =
  <Options extends MallOptions>(of: (services: Services) => EnvelopeRequest<Options>) =>
  <Data, Sent extends object>(path: string, options = {} as Options) =>
  (services: Services) =>
  async (body: Sent, idempotencyKey: string) =>
    (await of(services)<Data>(path, 'POST', body, { ...options, idempotencyKey }))?.data

/** The mall's server. Resolves to the response envelope, or `undefined` when there was no response. */
export const mall = envelopeEndpoint(({ $http }) => $http)
/**
 * Like `mall`, with an idempotency key that makes retries safe. Pages use the `…Once` endpoints through `useOnce` or
 * `sendOnce`.
 */
export const mallOnce = idempotentEndpoint(({ $http }) => $http)
/**
 * The mall's server at its second base address, the setting `Url`. Shows no toast when there is no response: the page
 * shows the failure itself.
 */
export const mall2 = envelopeEndpoint(({ $http2 }) => $http2)
/** `mall2` with an idempotency key. */
export const mall2Once = idempotentEndpoint(({ $http2 }) => $http2)
const onlyCode200 =
  ({ $wxhttps }: Services): PortalRequest =>
  (path, method, data, options) =>
    $wxhttps(path, method, data, { successCodes: [200], ...options })

/** Live rooms and short videos. Refusals have already been shown to the user. Only code 200 is a success. */
export const portal = envelopeEndpoint(onlyCode200)
/** `portal` with an idempotency key. */
export const portalOnce = idempotentEndpoint(onlyCode200)
/** Like `portal`, but codes 8100 and 8011 are successes too. Some callers check `reply.code` for their meaning. */
export const portalWithCodes = envelopeEndpoint(({ $wxhttps }) => $wxhttps)

const throwingEndpoint =
  <Options>(of: (services: Services) => SendRequest<Options>) =>
  <Data, Sent extends Sendable = void>(path: string, options?: Options) =>
  (services: Services): Unkeyed<Sent, ApiEnvelope<Data>> =>
  (body) =>
    of(services)<Data>(path, body || undefined, options)

/** The mall's server. Resolves to the response envelope and throws `ReportedError` when there was no response. */
export const post = throwingEndpoint(({ httplive }) => httplive.post)
/** `post` with an idempotency key. */
export const postOnce =
  <Data, Sent extends object>(path: string, options?: CallOptions) =>
  ({ httplive }: Services) =>
  (body: Sent, idempotencyKey: string) =>
    httplive.post<Data>(path, body, { ...options, idempotencyKey })
export const scanOrderPost = throwingEndpoint(({ httplive }) => httplive.scanOrderPost)
export const promotion = throwingEndpoint(({ httplive }) => httplive.promotionPost)

interface MarketOptions extends WriteOptions {
  /** Fields that identify the user. They come from the sign-in, never from a page or its URL. */
  userFields?: (user: MarketUser) => object
}
const withUserId = ({ id }: MarketUser) => ({ userId: id })
/** For requests that need a signed-in user but do not send the user's id. */
export const withoutUserId = { userFields: () => ({}) }

/** The promotion market's server. Signs the user in to the market first. */
export const market =
  <Data, Sent extends object | void = void>(
    path: string,
    { userFields = withUserId, ...options }: MarketOptions = {},
  ) =>
  (services: Services): Unkeyed<Sent, ApiEnvelope<Data>> =>
  async (body) =>
    services.httplive.promotionPost<Data>(
      path,
      { ...userFields(await marketUser(services)), ...body },
      options,
    )

/** `market` with an idempotency key. */
export const marketOnce =
  <Data, Sent extends object>(path: string, { userFields = withUserId, ...options }: MarketOptions = {}) =>
  (services: Services) =>
  async (body: Sent, idempotencyKey: string) =>
    services.httplive.promotionPost<Data>(
      path,
      { ...userFields(await marketUserForWrite(services)), ...body },
      { write: true, ...options, idempotencyKey },
    )

/** The market's second server, for its agents' figures. Signs the user in to the market first. */
export const promotionProxy =
  <Data, Sent extends Sendable = void>(path: string, options?: WriteOptions) =>
  (services: Services): Unkeyed<Sent, ApiEnvelope<Data>> =>
  async (body) => {
    await marketUser(services)
    return services.httplive.promotionProxyPost<Data>(path, body || undefined, options)
  }
/** The agent programme, on two servers. */
export const agent = throwingEndpoint(({ httplive }) => httplive.postDornik)
export const agentPing = throwingEndpoint(({ httplive }) => httplive.postDornikPing)
/** The partner that issues shopping vouchers. */
export const partner = throwingEndpoint(({ httplive }) => httplive.postVor)

/** For request functions that resolve to the data alone. */
const successOf = <Data>(data: Data): Success<Data> => ({ code: 200, success: true, message: '', data })

/**
 * The middle platform. Resolves to an envelope. Throws `ReportedError` when refused, with the refusal in its `reply`.
 */
export const platform =
  <Data, Sent extends Sendable = void>(path: string, options?: WriteOptions) =>
  ({ httplive }: Services): Unkeyed<Sent, Success<Data>> =>
  async (body) =>
    successOf(await httplive.postZT<Data>(path, body || undefined, options))

/**
 * The restaurants' server, which uses operation names instead of paths. Resolves to an envelope. Throws `ReportedError`
 * when refused, with the refusal in its `reply`.
 */
export const meal =
  <Data, Sent extends Sendable = void>(service: string, options?: MealOptions) =>
  ({ mealCouponPost }: Services) =>
  async (body: Sent, idempotencyKey?: string) =>
    successOf(await mealCouponPost<Data>(service, body || undefined, { ...options, idempotencyKey }))

/** For the few servers that send two messages, and the one for the user in `msg`. */
export const msgFirst = { msgFirst: true }
/** Sends the avatar of the user's account at the restaurants' server. */
export const withAvatar = { userFields: ({ avatar }: MealCouponUser) => ({ userAvatar: avatar }) }

/** For background requests, and for those whose failure the page shows itself. */
export const quiet = { quiet: true }
