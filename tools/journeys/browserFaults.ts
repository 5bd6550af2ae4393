import type { BrowserContext, Page, Route } from 'playwright-core'
import type { World } from '../../backend/records/world'
import type { Act } from './walk'

interface Phone {
  context: BrowserContext
  page: Page
  world: World
}

/** What goes wrong while somebody does something; `act` does it, as often as he taps. */
export type BrowserFault = (phone: Phone, act: Act) => Promise<unknown>

const sleep = (time: number) => new Promise<void>((done) => setTimeout(done, time))

/** For some seconds, this becomes of what the app asks the servers. */
const servers =
  (answer: (route: Route) => Promise<unknown>, time = 4500): BrowserFault =>
  async ({ context }, act) => {
    // The lines on which they speak have their own answers.
    const questions = /\/servers\/(?!lines\/)/
    const handle = (route: Route) => answer(route).then(undefined, () => {})
    await context.route(questions, handle)
    await act()
    await sleep(time)
    await context.unroute(questions, handle)
  }

const lose = (route: Route) => route.abort('connectionreset')
const fail = (route: Route) =>
  route.fulfill({ status: 500, json: { status: 500, error: 'Internal Server Error' } })
const sayNothing = (route: Route) => route.fulfill({ status: 200, body: '' })

/** The servers have done their work by then. */
const afterwards = (answer: typeof lose) => async (route: Route) => {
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
  'answers get lost': servers(afterwards(lose)),
  'answers take 10 s': servers(
    late(() => 10_000),
    11_500,
  ),
  'answers overtake each other': servers(late((turn) => (turn % 2 ? 0 : 2500))),
  'servers fail': servers(fail),
  'servers fail after the work': servers(afterwards(fail)),
  'empty answers': servers(sayNothing),
  'empty answers after the work': servers(afterwards(sayNothing)),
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
  async 'another tap while answers are slow'(phone, act) {
    await servers(late(() => 3000))(phone, async () => {
      await act()
      await sleep(1500)
      await act()
    })
  },
  async 'ended sign-in'({ world }, act) {
    world.users.endSignIns()
    await act()
  },
  async 'lost answers, then an ended sign-in'(phone, act) {
    await servers(afterwards(lose))(phone, act)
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
