import { pressBack } from '@/kit'
import type { Journey } from '../../tools/journeys/journey'
import { walk } from '../../tools/journeys/walk'
import { openPhone, type TestPhone } from './testPhone'

/** A fault of a request. `send` passes the request on to the server. */
type RequestFault = (send: () => Promise<Response>, phone: TestPhone) => Promise<Response>

const lose = () => {
  throw new TypeError('Failed to fetch')
}
function endSignIns({ world }: TestPhone) {
  for (const signIns of [world.liveSignIns, world.mealSignIns, world.promotionSignIns]) signIns.endAll()
  world.users.endSignIns()
}

export const requestFaults = {
  async 'its response gets lost'(send) {
    await send()
    return lose()
  },
  async 'the app reloads meanwhile'(send, { reload }) {
    const response = await send()
    reload()
    return response
  },
  async 'its response gets lost, and all sign-ins end'(send, phone) {
    await send()
    endSignIns(phone)
    return lose()
  },
  async 'its response gets lost, and the app reloads'(send, { reload }) {
    await send()
    setTimeout(reload, 500)
    return lose()
  },
  async 'the phone ends the app meanwhile'(send, { restart }) {
    const response = await send()
    restart()
    return response
  },
  async 'the app reloads a moment later'(send, { reload }) {
    const response = await send()
    setTimeout(reload, 20)
    return response
  },
  async 'it gets lost'() {
    return lose()
  },
  async 'all sign-ins end before it'(send, phone) {
    endSignIns(phone)
    return send()
  },
  async 'the server fails after processing'(send) {
    await send()
    return Response.json({ status: 500 }, { status: 500 })
  },
  async 'the user goes back meanwhile'(send) {
    const response = await send()
    pressBack()
    return response
  },
  async 'it takes 16 minutes'(send, { pass }) {
    await pass(16 * 60_000)
    return send()
  },
} satisfies Record<string, RequestFault>

interface SentRequest {
  /** The request's path, or its operation where a server uses one path for all. */
  name: string
  /** Whether the request created a record, so that a repetition could create it twice. */
  hasCreated: boolean
}

/**
 * Requests that change data, including those of the simulated phone to the payment provider. Long polls are left out.
 */
const isRelevant = ({ method, url }: Request) =>
  method !== 'GET' && /\/(servers\/(?!lines|live)|switches\/(payments|cashier))/.test(url)

/**
 * Walks a journey in this process and returns its result and its requests. `faultOf` returns the fault of the nth
 * request, if any. `ignoresKeys`: the servers do not know idempotency keys.
 */
export async function walkWithFault(
  journey: Journey,
  faultOf: (turn: number, path: string) => RequestFault | undefined = () => undefined,
  { ignoresKeys = false } = {},
) {
  const requests: SentRequest[] = []
  const phone = await openPhone(journey.as, async (phone, request, send) => {
    if (ignoresKeys) request.headers.delete('idempotency-key')
    if (!isRelevant(request)) return send()
    const made = () => JSON.stringify(journey.made(phone.world))
    const path = new URL(request.url).pathname
    const sent = { name: request.headers.get('service') ?? path, hasCreated: false }
    const turn = requests.push(sent) - 1
    const before = made()
    const fault = faultOf(turn, path)
    const response = await (fault ? fault(send, phone) : send())
    sent.hasCreated = made() !== before
    return response
  })
  const result = await walk(phone, journey)
  await phone.close()
  return { ...result, requests }
}
