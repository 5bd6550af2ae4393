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
import { serverNow } from '@/common/serverClock'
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

const connectTimeout = 10_000
const pageSize = 15
const failures = {
  session: '无客服技能组会话',
  start: '请切换网络后重试',
  signIn: '登录已失效，请重新登录',
}

export type ServiceChat = ReturnType<typeof useServiceChat>

/** A chat with the customer service: its messages, the agent, and messages being sent. */
export function useServiceChat(startNow: () => ChatStart) {
  const services = useApp()
  const messages = ref<ChatMessage[]>([])
  let start = startNow()
  /** Unsent texts are stored for the next visit, unsent files are not. */
  const storedMessages = () => getStored('unsentMessages') || {}
  const outgoing = shallowRef<Outgoing[]>(
    (storedMessages()[start.accessId] ?? []).map((each) => ({ ...each, state: 'failed' })),
  )
  watch(
    outgoing,
    (all) => {
      const texts = all.filter(({ msgType }) => msgType === 'text')
      setStored('unsentMessages', { ...storedMessages(), [start.accessId]: texts })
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
  function mergeMessages(received: ChatMessage[]) {
    const all = new Map(messages.value.map((each) => [each._id, each]))
    for (const each of received) all.set(each._id, each)
    const timeOf = ({ when }: ChatMessage) => readChatTime(when)?.getTime() ?? 0
    messages.value = [...all.values()].sort((a, b) => timeOf(a) - timeOf(b))
  }

  function handleEvent(event: ChatEvent) {
    if (event.event === 'connection') {
      // Load the messages missed while the connection was lost.
      if (event.state === 'open' && chat.state === 'open' && !chat.isConnected) void loadLatest()
      chat.isConnected = event.state === 'open'
      if (event.state === 'refused') fail(failures.signIn)
      return
    }
    chat.isWriting = event.event === 'action_writing'
    if (event.event === 'newMessage') mergeMessages([event.message])
    if (event.event === 'action_offline') chat.isOnDuty = false
    if (event.event === 'action_cliam') chat.isRobot = false
    if (event.event === 'action_robot') chat.isRobot = true
  }

  async function load(pageNumber: number) {
    const { status, messages: loaded } = await serviceChat.getMessages({ pageNumber })
    if (status) mergeMessages(loaded)
    return status ? loaded.length : undefined
  }
  const loadLatest = () => load(1).catch(() => undefined)

  const listener = serviceChat.addListener('chat', handleEvent)
  async function connect() {
    chat.state = 'connecting'
    chat.failure = ''
    start = startNow()
    try {
      const timeout = new Promise<never>((_, fail) =>
        setTimeout(() => fail(new Error('late')), connectTimeout),
      )
      const session = await Promise.race([listener.then(() => serviceChat.beginSession(start)), timeout])
      if (isOver) return
      if (!session.status) return fail(failures.session)
      chat.isRobot = session.ykfChatStatusEnum !== 'KF_Claim_Status'
      await chat.loadOlder()
      chat.state = 'open'
    } catch (error) {
      fail(failures.start)
      handleError(error)
    }
  }
  function fail(why: string) {
    chat.failure = why
    chat.state = 'failed'
  }
  /** An unknown user has to sign in, whichever request failed. */
  function handleError(error: unknown): undefined {
    console.warn('The customer service does not answer', error)
    if (error instanceof Error && error.message === 'refused') fail(failures.signIn)
  }
  /** Whether the user has signed in since this chat started. */
  const hasNewSignIn = () => startNow().key !== start.key
  onShow(() => {
    if (chat.failure === failures.signIn && hasNewSignIn()) void connect()
  })

  const change = (idempotencyKey: string, changed: Partial<Outgoing> | undefined) =>
    (outgoing.value = outgoing.value.flatMap((each) =>
      each.idempotencyKey !== idempotencyKey ? each : changed ? { ...each, ...changed } : [],
    ))

  async function deliver(message: Outgoing) {
    change(message.idempotencyKey, { state: 'sending' })
    try {
      const { idempotencyKey, msgType, recordTime } = message
      let msgStr = message.address ?? message.content
      if (msgType !== 'text' && !message.address) {
        const upload = msgType === 'image' ? uploadPicture : uploadFile
        msgStr = await upload(services, message.content)
        change(idempotencyKey, { address: msgStr })
      }
      const { status, msgItem } = await serviceChat.sendMessage({
        msgType,
        msgStr,
        recordTime,
        idempotencyKey,
      })
      if (!status) throw new Error('refused')
      if (msgItem) mergeMessages([msgItem])
      change(idempotencyKey, undefined)
    } catch (error) {
      if (!(error instanceof ReportedError)) handleError(error)
      change(message.idempotencyKey, { state: 'failed' })
    }
  }

  const chat = reactive({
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
    async loadOlder() {
      const count = await load(pages + 1)
      if (count === undefined) return
      if (count) pages++
      chat.hasOlder = count === pageSize
    },
    /** Restarts the chat, after a sign-in if required. */
    begin: () =>
      chat.failure === failures.signIn && !hasNewSignIn() ? services.$common.signIn() : connect(),
    send(msgType: Outgoing['msgType'], content: string, recordTime = 0) {
      const message: Outgoing = {
        idempotencyKey: newIdempotencyKey(),
        msgType,
        content,
        recordTime,
        at: serverNow(),
        state: 'sending',
      }
      outgoing.value = [...outgoing.value, message]
      void deliver(message)
    },
    retry: (message: Outgoing) => deliver(message),
    async requestAgent(reason: '13' | '14' = '14') {
      const request = { peerId: start.peerId || '0', bot2humanReason: reason }
      const reply = await serviceChat.convertManual(request).catch(handleError)
      if (chat.state !== 'open') return
      const isTaken = reply?.status === 1 || reply?.status === 'Success'
      await toast(isTaken ? '转人工成功' : '没有人工客服在线', { duration: 2000 })
    },
    /** Resolves to whether the message was saved. */
    async leave(content: string) {
      const reply = await leave({ peerId: start.peerId, content }).catch(handleError)
      if (reply?.success) await loadLatest()
      else if (chat.state === 'open') void toast('请求失败')
      return reply?.success === true
    },
  })
  onUnload(async () => {
    isOver = true
    // Both calls fail when the service's module did not load.
    await Promise.allSettled([serviceChat.quitSdk(), listener.then(({ remove }) => remove())])
  })
  void connect()
  return chat
}
