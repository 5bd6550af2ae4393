import { computed, reactive, ref, shallowRef, watch } from 'vue'
import {
  newIdempotencyKey,
  onShow,
  onUnload,
  serviceChat,
  toast,
  type ChatEvent,
  type ChatMessage,
  type ChatSendRequest,
  type ChatStart,
} from '@/kit'
import { ReportedError } from '@/common/reply'
import { useApp } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import { uploadFile, uploadPicture } from '@/common/uploads'
import { useOnce } from '@/components/useOnce'
import { readChatTime } from './texts'

declare module '@/common/stored' {
  interface Stored {
    /** Unsent texts, by the id of the customer service. */
    unsentMessages: Record<string, Outgoing[]>
  }
}

/** One of the user's messages that is being sent or has failed. */
export interface Outgoing {
  idempotencyKey: string
  msgType: ChatSendRequest['msgType']
  /** A text, or the path of a file on this phone. */
  content: string
  recordTime: number
  at: number
  state: 'sending' | 'failed'
  /** The public URL, once the file has been uploaded. */
  address?: string
}

const patience = 10_000
const pageSize = 15
const failures = {
  session: '无客服技能组会话',
  start: '请切换网络后重试',
  signIn: '登录已失效，请重新登录',
}

export type Talk = ReturnType<typeof useServiceChat>

/** A chat with the customer service: its messages, the agent, and messages being sent. */
export function useServiceChat(startNow: () => ChatStart) {
  const services = useApp()
  const messages = ref<ChatMessage[]>([])
  let start = startNow()
  /** Unsent texts are stored for the next visit, unsent files are not. */
  const kept = () => getStored('unsentMessages') || {}
  const outgoing = shallowRef<Outgoing[]>(
    (kept()[start.accessId] ?? []).map((each) => ({ ...each, state: 'failed' })),
  )
  watch(
    outgoing,
    (all) => {
      const texts = all.filter(({ msgType }) => msgType === 'text')
      setStored('unsentMessages', { ...kept(), [start.accessId]: texts })
    },
    { flush: 'sync' },
  )

  const leave = useOnce(async (message: { peerId: string; content: string }, idempotencyKey) => {
    const { status } = await serviceChat.submitOfflineMessage({ ...message, idempotencyKey })
    return { success: status }
  })

  let pages = 0
  let isOver = false

  /** Merges messages by id, from the history and the live connection. */
  function join(come: ChatMessage[]) {
    const all = new Map(messages.value.map((each) => [each._id, each]))
    for (const each of come) all.set(each._id, each)
    const timeOf = ({ when }: ChatMessage) => readChatTime(when)?.getTime() ?? 0
    messages.value = [...all.values()].sort((a, b) => timeOf(a) - timeOf(b))
  }

  function hear(told: ChatEvent) {
    if (told.event === 'connection') {
      // Load the messages missed while the connection was lost.
      if (told.state === 'open' && talk.state === 'open' && !talk.isConnected) void renew()
      talk.isConnected = told.state === 'open'
      if (told.state === 'refused') fail(failures.signIn)
      return
    }
    talk.isWriting = told.event === 'action_writing'
    if (told.event === 'newMessage') join([told.message])
    if (told.event === 'action_offline') talk.isOnDuty = false
    if (told.event === 'action_cliam') talk.isRobot = false
    if (told.event === 'action_robot') talk.isRobot = true
  }

  async function load(pageNumber: number) {
    const { status, messages: come } = await serviceChat.getMessages({ pageNumber })
    if (status) join(come)
    return status ? come.length : undefined
  }
  const renew = () => load(1).catch(() => undefined)

  const hearing = serviceChat.addListener('chat', hear)
  async function begin() {
    talk.state = 'connecting'
    talk.failure = ''
    start = startNow()
    try {
      const late = new Promise<never>((_, fail) => setTimeout(() => fail(new Error('late')), patience))
      const begun = await Promise.race([hearing.then(() => serviceChat.beginSession(start)), late])
      if (isOver) return
      if (!begun.status) return fail(failures.session)
      talk.isRobot = begun.ykfChatStatusEnum !== 'KF_Claim_Status'
      await talk.older()
      talk.state = 'open'
    } catch (error) {
      fail(failures.start)
      miss(error)
    }
  }
  function fail(why: string) {
    talk.failure = why
    talk.state = 'failed'
  }
  /** An unknown user has to sign in, whichever request failed. */
  function miss(error: unknown): undefined {
    console.warn('The customer service does not answer', error)
    if (error instanceof Error && error.message === 'refused') fail(failures.signIn)
  }
  /** Whether the user has signed in since this chat started. */
  const isKnownAnew = () => startNow().key !== start.key
  onShow(() => {
    if (talk.failure === failures.signIn && isKnownAnew()) void begin()
  })

  const change = (idempotencyKey: string, changed: Partial<Outgoing> | undefined) =>
    (outgoing.value = outgoing.value.flatMap((each) =>
      each.idempotencyKey !== idempotencyKey ? each : changed ? { ...each, ...changed } : [],
    ))

  async function deliver(own: Outgoing) {
    change(own.idempotencyKey, { state: 'sending' })
    try {
      const { idempotencyKey, msgType, recordTime } = own
      let msgStr = own.address ?? own.content
      if (msgType !== 'text' && !own.address) {
        const upload = msgType === 'image' ? uploadPicture : uploadFile
        msgStr = await upload(services, own.content)
        change(idempotencyKey, { address: msgStr })
      }
      const { status, msgItem } = await serviceChat.sendMessage({
        msgType,
        msgStr,
        recordTime,
        idempotencyKey,
      })
      if (!status) throw new Error('refused')
      if (msgItem) join([msgItem])
      change(idempotencyKey, undefined)
    } catch (error) {
      if (!(error instanceof ReportedError)) miss(error)
      change(own.idempotencyKey, { state: 'failed' })
    }
  }

  const talk = reactive({
    state: 'connecting' as 'connecting' | 'open' | 'failed',
    failure: '',
    isConnected: true,
    isRobot: true,
    isWriting: false,
    isOnDuty: true,
    messages,
    outgoing: computed(() => outgoing.value),
    /** Whether there are earlier messages. */
    hasOlder: false,
    async older() {
      const come = await load(pages + 1)
      if (come === undefined) return
      if (come) pages++
      talk.hasOlder = come === pageSize
    },
    /** Restarts the chat, after a sign-in if required. */
    begin: () => (talk.failure === failures.signIn && !isKnownAnew() ? services.$common.signIn() : begin()),
    send(msgType: Outgoing['msgType'], content: string, recordTime = 0) {
      const own: Outgoing = {
        idempotencyKey: newIdempotencyKey(),
        msgType,
        content,
        recordTime,
        at: Date.now(),
        state: 'sending',
      }
      outgoing.value = [...outgoing.value, own]
      void deliver(own)
    },
    again: (own: Outgoing) => deliver(own),
    async askForPerson(reason: '13' | '14' = '14') {
      const wish = { peerId: start.peerId || '0', bot2humanReason: reason }
      const reply = await serviceChat.convertManual(wish).catch(miss)
      if (talk.state !== 'open') return
      const isTaken = reply?.status === 1 || reply?.status === 'Success'
      await toast(isTaken ? '转人工成功' : '没有人工客服在线', { duration: 2000 })
    },
    /** Resolves to whether the message was saved. */
    async leave(content: string) {
      const reply = await leave({ peerId: start.peerId, content }).catch(miss)
      if (reply?.success) await renew()
      else if (talk.state === 'open') void toast('请求失败')
      return reply?.success === true
    },
  })
  onUnload(async () => {
    isOver = true
    // Both calls fail when the service's module did not load.
    await Promise.allSettled([serviceChat.quitSdk(), hearing.then(({ remove }) => remove())])
  })
  void begin()
  return talk
}
