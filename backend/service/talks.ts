/*
 * Keeps the chats of a world in memory, one for each pair of company and user, and pushes events
 * to the user's line. A user's message is stored at once, but the reply to it only waits in
 * `coming` until `passTime` finds it due. Without further calls of `passTime`, no scheduled reply
 * would arrive.
 */
import type { ChatEvent, ChatMessage, ChatSendRequest, ChatStart } from '../../src/kit/phone/serviceChat'
import { channel } from '../lines'
import { recordsOf } from '../records/recordsOf'
import type { World } from '../records/world'
import { answerTo, greeting } from './answers'

type NewMessage = Omit<ChatMessage, '_id' | 'when'>

/** A chat between a user and a company's customer service. */
interface Talk {
  /**
   * `service/<accessId>/<userId>`: the name of the channel and also the key in `all`.
   */
  line: string
  /** Oldest first. */
  messages: ChatMessage[]
  /**
   * Starts as `robot`. `takeOver` and `speak` change it to `person`, and nothing changes it back.
   */
  served: 'robot' | 'person'
  /** Scheduled events. */
  coming: { at: number; event: ChatEvent | NewMessage }[]
  /**
   * The user's messages by idempotency key, so that a repeated request is recognized.
   */
  keys: Map<string, ChatMessage>
}

const person = { agentName: '客服小麦', displayName: '小麦', userType: '1' }
const robot = { user: 'robot', isRobot: '1', userType: '1' }

function createTalks(world: World) {
  const all = new Map<string, Talk>()
  // Counts across all talks, so message ids are unique within a world.
  let last = 0
  let isOnDuty = true

  // Only sends. What should appear in the history must also go through `add`.
  const say = (talk: Talk, event: ChatEvent) => channel(world, talk.line).say(event)

  function add(talk: Talk, content: NewMessage) {
    // Rounded down to whole seconds: 1700000000789 becomes 1700000000000.
    const when = Math.floor(Date.now() / 1000) * 1000
    const message: ChatMessage = { ...content, _id: `m${++last}`, when, sendState: 'true' }
    talk.messages.push(message)
    return message
  }

  /** Shows that the agent is typing, and then sends the message. */
  function reply(talk: Talk, content: Omit<NewMessage, 'userType'>, after: number) {
    const at = Date.now() + after
    // Chosen now, not on delivery: a robot's pending answer stays the robot's if a person takes
    // over meanwhile.
    const from = talk.served === 'person' ? person : robot
    // With a delay of 2500 ms, typing shows after 1000 ms. With 800 ms it is due at once.
    talk.coming.push({ at: at - Math.min(after, 1500), event: { event: 'action_writing' } })
    talk.coming.push({ at, event: { ...content, ...from } })
  }

  return {
    get isOnDuty() {
      return isOnDuty
    },
    setOnDuty(now: boolean) {
      isOnDuty = now
    },
    // The talk created last, not the one used last, since a Map keeps the order of insertion.
    latest: () => [...all.values()].at(-1),
    of({ accessId, userId }: Pick<ChatStart, 'accessId' | 'userId'>) {
      const line = `service/${accessId}/${userId}`
      const existing = all.get(line)
      if (existing) return existing
      const talk: Talk = { line, messages: [], served: 'robot', coming: [], keys: new Map() }
      all.set(line, talk)
      // Stored without being pushed: the app finds the greeting when it loads the messages.
      add(talk, { ...greeting, ...robot })
      return talk
    },
    /** Adds the user's message. Retries are delivered once. */
    take(talk: Talk, { msgType, msgStr: message, recordTime, idempotencyKey }: ChatSendRequest) {
      const before = talk.keys.get(idempotencyKey)
      // Returns before `reply`, so a retry does not schedule a second answer.
      if (before) return before
      const added = add(talk, {
        msgType: msgType === 'video' ? 'fileIsVideo' : msgType,
        message,
        recordTime,
        userType: '0',
      })
      talk.keys.set(idempotencyKey, added)
      const question = msgType === 'text' ? message : msgType
      reply(talk, answerTo(question, talk.served), talk.served === 'person' ? 2500 : 800)
      return added
    },
    /** A human agent takes over, if one is on duty. */
    takeOver(talk: Talk) {
      if (!isOnDuty) {
        say(talk, { event: 'action_offline' })
        return false
      }
      if (talk.served === 'person') return true
      // Set before `reply`, which takes the sender from it.
      talk.served = 'person'
      say(talk, { event: 'action_cliam' })
      reply(talk, { msgType: 'text', message: '您好，我是客服小麦，请问有什么可以帮您？' }, 1500)
      return true
    },
    leave(talk: Talk, content: string, idempotencyKey: string) {
      if (talk.keys.has(idempotencyKey)) return
      talk.keys.set(idempotencyKey, add(talk, { msgType: 'text', message: content, userType: '0' }))
      reply(talk, { msgType: 'text', message: '您的留言已收到，客服上班后会第一时间回复您。' }, 500)
    },
    /** An agent sends a message without being asked. */
    speak(talk: Talk, message: string) {
      talk.served = 'person'
      say(talk, { event: 'newMessage', message: add(talk, { msgType: 'text', message, ...person }) })
    },
    tellOfDuty() {
      if (!isOnDuty) for (const talk of all.values()) say(talk, { event: 'action_offline' })
    },
    passTime(now: number) {
      for (const talk of all.values()) {
        const due = talk.coming.filter(({ at }) => at <= now)
        // Removed before sending, so each event goes out once. Filtering keeps the order of
        // scheduling, in which typing precedes its message.
        talk.coming = talk.coming.filter(({ at }) => at > now)
        for (const { event } of due) {
          // Only a `ChatEvent` has the property `event`. Anything else is a message, which gets
          // its id and time now, on delivery.
          if ('event' in event) say(talk, event)
          else say(talk, { event: 'newMessage', message: add(talk, event) })
        }
      }
    },
  }
}

export const talksOf = recordsOf(createTalks, (talks, now) => talks.passTime(now))
