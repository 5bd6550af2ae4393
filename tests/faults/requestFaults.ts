import { pressBack } from '@/kit'
import type { Journey } from '../../tools/journeys/journey'
import { walk } from '../../tools/journeys/walk'
import { openPhone, type TestPhone } from './testPhone'

/** A fault of a request. `send` passes the request on to the server. */
type RequestFault = (ask: () => Promise<Response>, phone: TestPhone) => Promise<Response>

const lose = () => {
  throw new TypeError('Failed to fetch')
}
function endSignIns({ world }: TestPhone) {
  for (const its of [world.liveSignIns, world.mealSignIns, world.promotionSignIns]) its.endAll()
  world.users.endSignIns()
}

export const requestFaults = {
  async 'its answer gets lost'(ask) {
    await ask()
    return lose()
  },
  async 'the app is loaded anew meanwhile'(ask, { reload }) {
    const answer = await ask()
    reload()
    return answer
  },
  async 'its answer gets lost, and all sign-ins end'(ask, phone) {
    await ask()
    endSignIns(phone)
    return lose()
  },
  async 'its answer gets lost, and the app is loaded anew'(ask, { reload }) {
    await ask()
    setTimeout(reload, 500)
    return lose()
  },
  async 'the app is loaded anew a moment later'(ask, { reload }) {
    const answer = await ask()
    setTimeout(reload, 20)
    return answer
  },
  async 'it gets lost'() {
    return lose()
  },
  async 'all sign-ins end before it'(ask, phone) {
    endSignIns(phone)
    return ask()
  },
  async 'the server breaks after the work'(ask) {
    await ask()
    return Response.json({ status: 500 }, { status: 500 })
  },
  async 'somebody goes back meanwhile'(ask) {
    const answer = await ask()
    pressBack()
    return answer
  },
  async 'it takes 16 minutes'(ask, { pass }) {
    await pass(16 * 60_000)
    return ask()
  },
} satisfies Record<string, RequestFault>

interface Asked {
  /** The request's path, or its operation where a server uses one path for all. */
  what: string
  /** Whether the request created a record, so that a repetition could create it twice. */
  hasDone: boolean
}

/**
 * Requests that change data, including those of the simulated phone to the payment provider. Long polls are left out.
 */
const isQuestion = ({ method, url }: Request) =>
  method !== 'GET' && /\/(servers\/(?!lines|live)|switches\/(payments|cashier))/.test(url)

/**
 * Walks a journey in this process and returns its result and its requests. `faultOf` returns the fault of the nth
 * request, if any.
 */
export async function walkWithFault(
  journey: Journey,
  faultOf: (turn: number, path: string) => RequestFault | undefined = () => undefined,
) {
  const asked: Asked[] = []
  const phone = await openPhone(journey.as, async (phone, request, ask) => {
    if (!isQuestion(request)) return ask()
    const made = () => JSON.stringify(journey.made(phone.world))
    const path = new URL(request.url).pathname
    const own = { what: request.headers.get('service') ?? path, hasDone: false }
    const turn = asked.push(own) - 1
    const before = made()
    const fault = faultOf(turn, path)
    const answer = await (fault ? fault(ask, phone) : ask())
    own.hasDone = made() !== before
    return answer
  })
  const done = await walk(phone, journey)
  await phone.close()
  return { ...done, asked }
}
