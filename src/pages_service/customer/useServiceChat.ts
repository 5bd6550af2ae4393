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
    /** Texts that a customer service has not got yet, by its company. */
    unsentMessages: Record<string, Outgoing[]>
  }
}

/** Something of the user's own on its way to the service, or stuck there. */
export interface Outgoing {
  idempotencyKey: string
  msgType: ChatSendRequest['msgType']
  /** A text, or where the file lies on this phone. */
  content: string
  recordTime: number
  at: number
  state: 'sending' | 'failed'
  /** Its public address, once it has been uploaded. */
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

/** A talk with the customer service: what has been said, who serves, and what is on its way. */
export function useServiceChat(startNow: () => ChatStart) {
  const services = useApp()
  const messages = ref<ChatMessage[]>([])
  let start = startNow()
  /** Unsent texts are there the next time too; files that were to be sent are not. */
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

  /** Messages join by their ids, wherever they come from. */
  function join(come: ChatMessage[]) {
    const all = new Map(messages.value.map((each) => [each._id, each]))
    for (const each of come) all.set(each._id, each)
    const timeOf = ({ when }: ChatMessage) => readChatTime(when)?.getTime() ?? 0
    messages.value = [...all.values()].sort((a, b) => timeOf(a) - timeOf(b))
  }

  function hear(told: ChatEvent) {
    if (told.event === 'connection') {
      // What was said while the line was gone comes from the history.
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
  /** Whom the service does not know any more has to sign in, whatever he was about to do. */
  function miss(error: unknown): undefined {
    console.warn('The customer service does not answer', error)
    if (error instanceof Error && error.message === 'refused') fail(failures.signIn)
  }
  /** He has signed in since this talk began. */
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
    /** There are earlier messages. */
    hasOlder: false,
    async older() {
      const come = await load(pages + 1)
      if (come === undefined) return
      if (come) pages++
      talk.hasOlder = come === pageSize
    },
    /** Begins anew; who has to sign in does that first, and finds the talk when he comes back. */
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
    /** Answers whether the message has been left. */
    async leave(content: string) {
      const reply = await leave({ peerId: start.peerId, content }).catch(miss)
      if (reply?.success) await renew()
      else if (talk.state === 'open') void toast('请求失败')
      return reply?.success === true
    },
  })
  onUnload(async () => {
    isOver = true
    // Without the service's module there is nothing to end.
    await Promise.allSettled([serviceChat.quitSdk(), hearing.then(({ remove }) => remove())])
  })
  void begin()
  return talk
}
