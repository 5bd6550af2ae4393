import { jsonType } from '../../request'
import { lines, type LineEvent } from '../lines'
import type { ChatEvent, ChatMessage, ChatStart, ServiceChatPlugin } from '../serviceChat'

/** The stand-in's customer service: messages arrive on a message line, requests go to its server. */
const server = '/servers/service/center/chat/'

/** Thrown when the service no longer knows the user. */
const refused = 'refused'

const listeners = new Set<(event: ChatEvent) => void>()
const tell = (event: ChatEvent) => listeners.forEach((hear) => hear(event))

let talk: { start: ChatStart; line: string } | undefined

async function requestChat<Answer extends object>(what: string, question: object = {}): Promise<Answer> {
  const reply = await fetch(server + what, {
    method: 'POST',
    headers: { 'content-type': jsonType },
    body: JSON.stringify({ ...talk?.start, ...question }),
  })
  const { success, code, message, data } = (await reply.json()) as {
    success?: boolean
    code?: number
    message?: string
    data: Answer
  }
  if (!success) throw new Error(code === 401 ? refused : message)
  return data
}

export const simulatedServiceChat: ServiceChatPlugin = {
  async addListener(_, hear) {
    listeners.add(hear)
    return { remove: async () => void listeners.delete(hear) }
  },
  async beginSession(start) {
    await simulatedServiceChat.quitSdk()
    const own = (talk = { start, line: '' })
    const session = await requestChat<{
      status: boolean
      ykfChatStatusEnum: 'KF_Robot_Status' | 'KF_Claim_Status'
    }>('begin')
    const hear = (event: LineEvent | null) => {
      if (!event) return
      if ('state' in event) tell({ event: 'connection', state: event.state })
      else if ('messages' in event) for (const { content } of event.messages) tell(content as ChatEvent)
    }
    const address = {
      line: `service/${start.accessId}/${start.userId}`,
      userId: start.userId,
      key: start.key,
    }
    const line = await lines.open(address, hear)
    // Another chat may have started in the meantime, or this one may have been closed.
    if (talk !== own) await lines.close({ id: line })
    own.line = line
    return session
  },
  getMessages: (page) => requestChat<{ status: boolean; messages: ChatMessage[] }>('messages', page),
  sendMessage: (request) => requestChat<{ status: boolean; msgItem: ChatMessage }>('send', request),
  convertManual: (request) => requestChat<{ status: 0 | 1 }>('person', request),
  submitOfflineMessage: (message) => requestChat<{ status: boolean }>('leave', message),
  async quitSdk() {
    const line = talk?.line
    talk = undefined
    if (line) await lines.close({ id: line })
  },
}
