import { Hono } from 'hono'
import type { LineAddress, LineMessage } from '../src/kit/phone/lines'
import { passTime } from './records/passTime'
import { recordsOf } from './records/recordsOf'
import type { World } from './records/world'
import { form, ok, refuse, type Environment } from './servers'

/**
 * Message lines let servers push messages to the app. Each area defines who may listen, and what happens when a
 * listener joins, sends a message or leaves:
 *
 *   addLines('rooms', {
 *     admit: (world, name, key) => world.rooms.get(name)?.viewerWith(key),
 *     speak: ({ world, name }, who) => (world.rooms.get(name)?.muted.has(who.id) ? '您已被禁言' : undefined),
 *   })
 *   channel(world, 'rooms/1001').say({ kind: 'finish' })
 */
interface Rules {
  /** Finds the listener by key; without one, the connection is refused. */
  admit: (world: World, name: string, key: string) => Listener | undefined
  join?: (channel: Channel, who: Listener) => void
  /** Called when a listener has closed the page or has been away for a while. */
  leave?: (channel: Channel, who: Listener) => void
  /** Handles a message from a listener. A returned text refuses it; otherwise all other listeners receive it. */
  speak?: (channel: Channel, who: Listener, content: never) => string | void
}

export interface Listener {
  id: string
  name: string
}

const rules: Record<string, Rules | undefined> = {}
export const addLines = (kind: string, added: Rules) => void (rules[kind] = added)

export interface Channel {
  world: World
  /** The name without the kind. */
  name: string
  /** Current listeners. A user with two phones is listed twice. */
  readonly members: Listener[]
  /** Sends a message from the server, to all listeners or to some. */
  say: (content: unknown, isFor?: (who: Listener) => boolean) => void
  /**
   * Resolves to the messages after the given number. With `wait`, an empty result is delayed until there is a message,
   * for 20 s at most. Without a number, only the current position is returned.
   */
  hear: (
    id: string,
    who: Listener,
    since: { after?: number; wait?: boolean },
    stop: AbortSignal,
  ) => Promise<{ messages: LineMessage[]; last: number; missed: boolean }>
  /** Returns the reason when the message is refused. */
  speak: (by: string, who: Listener, content: unknown, idempotencyKey: string) => LineMessage | string
  /** Makes all waiting requests return, so that clients ask again. */
  wake: () => void
}

/** Channels by the names of their lines. */
export const channelsOf = recordsOf(() => new Map<string, Channel>())

/** The channel of a line. The name starts with its kind. */
export function channel(world: World, line: string) {
  const channels = channelsOf(world)
  const found = channels.get(line) ?? createChannel(world, line)
  channels.set(line, found)
  return found
}

interface Said extends LineMessage {
  number: number
  isFor: (who: Listener) => boolean
  /** The sender's open line and the key of the message, so that a retry is recognised. */
  by?: string
  idempotencyKey?: string
}

/** Messages kept for listeners who have lost the network. */
const kept = 200
/** How long a request waits for messages, and how long a listener may be away before leaving, in ms. */
const timeout = 20_000
const absence = 10_000

function createChannel(world: World, line: string): Channel {
  const [kind = '', ...name] = line.split('/')
  const messages: Said[] = []
  const listeners = new Map<string, { who: Listener; leaving?: ReturnType<typeof setTimeout> }>()
  const waiting = new Set<() => void>()
  // Numbering starts with the current time, so that numbers of an earlier stand-in are never continued.
  let last = Date.now()
  let forgotten = last

  function add(said: Omit<Said, 'id' | 'number' | 'at'>) {
    const message = { ...said, id: `${line}/${++last}`, number: last, at: Date.now() }
    messages.push(message)
    if (messages.length > kept) forgotten = messages.shift()!.number
    self.wake()
    return message
  }
  const shown = ({ id, from, at, content }: Said): LineMessage => ({ id, from, at, content })

  const self: Channel = {
    world,
    name: name.join('/'),
    get members() {
      return [...listeners.values()].map(({ who }) => who)
    },
    say: (content, isFor = () => true) => void add({ content, isFor }),
    async hear(id, who, { after = last, wait = false }, stop) {
      const previous = listeners.get(id)
      clearTimeout(previous?.leaving)
      const listener: typeof previous = { who }
      listeners.set(id, listener)
      if (!previous) rules[kind]?.join?.(self, who)
      if (wait && after === last) await news(stop)
      const isStillHere = listeners.get(id) === listener
      if (isStillHere) {
        listener.leaving = setTimeout(() => {
          listeners.delete(id)
          rules[kind]?.leave?.(self, who)
        }, absence)
      }
      const received = messages.filter((each) => each.number > after && each.by !== id && each.isFor(who))
      return { messages: received.map(shown), last, missed: after < forgotten || after > last }
    },
    speak(by, who, content, idempotencyKey) {
      const earlier = messages.find(
        (each) => each.idempotencyKey === idempotencyKey && each.from?.id === who.id,
      )
      if (earlier) return shown(earlier)
      const refusal = rules[kind]?.speak?.(self, who, content as never)
      return refusal || shown(add({ content, from: who, by, idempotencyKey, isFor: () => true }))
    },
    wake() {
      for (const end of waiting) end()
    },
  }

  const news = (stop: AbortSignal) =>
    new Promise<void>((done) => {
      function end() {
        clearTimeout(timer)
        clearInterval(clock)
        waiting.delete(end)
        stop.removeEventListener('abort', end)
        done()
      }
      const timer = setTimeout(end, timeout)
      // Applies automatic changes while listeners wait.
      const clock = setInterval(() => passTime(world), 1000)
      waiting.add(end)
      stop.addEventListener('abort', end)
      if (stop.aborted) end()
    })

  return self
}

/** HTTP requests of the app's message lines. */
export const lines = new Hono<Environment>()

interface Asked extends LineAddress {
  /** Id of the open line, since a user may have several. */
  listener: string
  after?: number
  wait?: boolean
  content: unknown
  idempotencyKey: string
}

lines.post('/:what{hear|say}', async (c) => {
  const { line = '', key = '', listener = '', content, idempotencyKey = '', ...since } = form<Asked>(c)
  const { world } = c.var
  const [kind = '', ...name] = line.split('/')
  const who = rules[kind]?.admit(world, name.join('/'), key)
  if (!who) return refuse(c, '无法连接，请重新进入', 403)
  const found = channel(world, line)
  if (c.req.param('what') === 'hear') return ok(c, await found.hear(listener, who, since, c.req.raw.signal))
  const message = found.speak(listener, who, content, idempotencyKey)
  return typeof message === 'string' ? refuse(c, message) : ok(c, message)
})
