import type { BrowserContext, Page, Route } from 'playwright-core'
import type { World } from '../../backend/records/world'
import type { Act } from './walk'

interface Phone {
  context: BrowserContext
  page: Page
  world: World
}

/** A fault during a step. `act` performs the step with the given number of taps. */
export type BrowserFault = (phone: Phone, act: Act) => Promise<unknown>

const sleep = (time: number) => new Promise<void>((done) => setTimeout(done, time))

/** Replaces the servers' responses for some seconds. */
const servers =
  (answer: (route: Route) => Promise<unknown>, time = 4500): BrowserFault =>
  async ({ context }, act) => {
    // Long polls have their own responses.
    const requests = /\/servers\/(?!lines\/)/
    const handle = (route: Route) => answer(route).then(undefined, () => {})
    await context.route(requests, handle)
    await act()
    await sleep(time)
    await context.unroute(requests, handle)
  }

const lose = (route: Route) => route.abort('connectionreset')
const fail = (route: Route) =>
  route.fulfill({ status: 500, json: { status: 500, error: 'Internal Server Error' } })
const sendNothing = (route: Route) => route.fulfill({ status: 200, body: '' })

/** The server has processed the request by then. */
const afterProcessing = (answer: typeof lose) => async (route: Route) => {
  await route.fetch()
  return answer(route)
}
const late = (time: (turn: number) => number) => {
  let turn = 0
  return async (route: Route) => {
    const response = await route.fetch()
    await sleep(time(turn++))
    return route.fulfill({ response })
  }
}

function withoutFields(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutFields)
  return value && typeof value === 'object'
    ? Object.fromEntries(Object.keys(value).map((key) => [key, null]))
    : value
}

export const browserFaults: Record<string, BrowserFault> = {
  async 'no network'({ context }, act) {
    await context.setOffline(true)
    await act()
    await sleep(4000)
    await context.setOffline(false)
  },
  'responses get lost': servers(afterProcessing(lose)),
  'responses take 10 s': servers(
    late(() => 10_000),
    11_500,
  ),
  'responses arrive out of order': servers(late((turn) => (turn % 2 ? 0 : 2500))),
  'servers fail': servers(fail),
  'servers fail after processing': servers(afterProcessing(fail)),
  'empty responses': servers(sendNothing),
  'empty responses after processing': servers(afterProcessing(sendNothing)),
  'null in every field': servers(async (route) => {
    const response = await route.fetch()
    const envelope = (await response.json()) as { data: unknown }
    return route.fulfill({ response, json: { ...envelope, data: withoutFields(envelope.data) } })
  }),
  async 'reload at once'({ page }, act) {
    await act()
    await sleep(200)
    await page.reload()
  },
  async 'reload a moment later'({ page }, act) {
    await act()
    await sleep(1500)
    await page.reload()
  },
  async 'back press'({ page }, act) {
    await act()
    await sleep(200)
    await page.evaluate(() => history.back())
  },
  'two taps': (_, act) => act(2),
  'five taps': (_, act) => act(5),
  async 'another tap while responses are slow'(phone, act) {
    await servers(late(() => 3000))(phone, async () => {
      await act()
      await sleep(1500)
      await act()
    })
  },
  async 'expired sign-in'({ world }, act) {
    world.users.endSignIns()
    await act()
  },
  async 'lost responses, then an expired sign-in'(phone, act) {
    await servers(afterProcessing(lose))(phone, act)
    phone.world.users.endSignIns()
  },
  async 'full storage'({ context, page }, act) {
    const fill = () => {
      Storage.prototype.setItem = () => {
        throw new DOMException('The quota has been exceeded.', 'QuotaExceededError')
      }
    }
    await context.addInitScript(fill)
    await page.evaluate(fill)
    await act()
  },
}
