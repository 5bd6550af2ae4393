import { shallowRef } from 'vue'
import { compressVideo, newIdempotencyKey, serviceChat, type ChatMessage, type ChatSendRequest } from '@/kit'
import { ReportedError } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { useApp } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import { uploadFile, uploadPicture } from '@/common/uploads'

declare module '@/common/stored' {
  interface Stored {
    /** Unsent texts, by the id of the customer service. */
    unsentMessages: Record<string, OutgoingMessage[]>
  }
}

/** One of the user's messages that is being sent or has failed. */
export interface OutgoingMessage {
  idempotencyKey: string
  msgType: ChatSendRequest['msgType']
  /** A text, or the path of a file on this phone. */
  content: string
  recordTime: number
  /** Size of a video in bytes, until it has been compressed. */
  uncompressedSize?: number
  at: number
  state: 'sending' | 'failed'
  /** The public URL, once the file has been uploaded. */
  address?: string
}

/**
 * Messages until they have been sent. Unsent texts are stored for the next visit, unsent files are not. `onFailure` is
 * called with every error that was not shown yet.
 */
export function useOutgoingMessages(
  accessId: string,
  isOpen: () => boolean,
  onSent: (message: ChatMessage) => void,
  onFailure: (error: unknown) => void,
) {
  const services = useApp()
  const storedMessages = () => getStored('unsentMessages') || {}
  const storedTexts = () => storedMessages()[accessId] ?? []
  const storeTexts = (texts: OutgoingMessage[]) =>
    setStored('unsentMessages', { ...storedMessages(), [accessId]: texts })
  const outgoing = shallowRef<OutgoingMessage[]>(storedTexts().map((each) => ({ ...each, state: 'failed' })))

  const update = (idempotencyKey: string, changes: Partial<OutgoingMessage>) =>
    (outgoing.value = outgoing.value.map((each) =>
      each.idempotencyKey === idempotencyKey ? { ...each, ...changes } : each,
    ))
  /** Also works after the user has left the page. */
  function remove(idempotencyKey: string) {
    const isOther = (each: OutgoingMessage) => each.idempotencyKey !== idempotencyKey
    outgoing.value = outgoing.value.filter(isOther)
    storeTexts(storedTexts().filter(isOther))
  }

  async function deliver(message: OutgoingMessage) {
    const { idempotencyKey, msgType, recordTime, uncompressedSize } = message
    let { content } = message
    update(idempotencyKey, { state: 'sending' })
    try {
      if (uncompressedSize) {
        content = (await compressVideo(content, uncompressedSize)).path
        update(idempotencyKey, { content, uncompressedSize: undefined })
      }
      let msgStr = message.address ?? content
      if (msgType !== 'text' && !message.address) {
        const upload = msgType === 'image' ? uploadPicture : uploadFile
        msgStr = await upload(services, content)
        update(idempotencyKey, { address: msgStr })
      }
      // The message would go to the chat that is open now, which may be with another company.
      if (!isOpen()) throw new Error('The chat is no longer open')
      const { status, msgItem } = await serviceChat.sendMessage({
        msgType,
        msgStr,
        recordTime,
        idempotencyKey,
      })
      if (!status) throw new Error('The service has not accepted the message')
      if (msgItem) onSent(msgItem)
      remove(idempotencyKey)
    } catch (error) {
      if (!(error instanceof ReportedError)) onFailure(error)
      update(idempotencyKey, { state: 'failed' })
    }
  }

  return {
    outgoing,
    send(
      msgType: OutgoingMessage['msgType'],
      content: string,
      { recordTime = 0, uncompressedSize }: Partial<OutgoingMessage> = {},
    ) {
      const message: OutgoingMessage = {
        idempotencyKey: newIdempotencyKey(),
        msgType,
        content,
        recordTime,
        uncompressedSize,
        at: serverNow(),
        state: 'sending',
      }
      outgoing.value = [...outgoing.value, message]
      if (msgType === 'text') storeTexts([...storedTexts(), message])
      void deliver(message)
    },
    retry: deliver,
  }
}
