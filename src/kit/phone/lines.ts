import { registerPlugin } from '@capacitor/core'
import { simulatedBy } from './simulated/standIn'

/** Where messages come from, such as the group of a live room, and who receives them. Sent by the server. */
export interface LineAddress {
  line: string
  userId: string
  /** The user's signature or token for this line. */
  key: string
  /** The app's id at the cloud service that carries the groups of live rooms. */
  SDKAppID?: number
}

export interface LineMessage<Content = unknown> {
  id: string
  /** Missing when the server itself is the sender. */
  from?: { id: string; name: string }
  /** In ms since 1970. */
  at: number
  content: Content
}

/** "refused" is final: the server does not accept this user. All other states follow the network. */
export type LineState = 'connecting' | 'open' | 'offline' | 'refused'

export type LineEvent =
  | { state: LineState; words?: string }
  | { messages: LineMessage[] }
  /** The connection was lost for so long that the server no longer has all messages. */
  | { missed: true }

/**
 * Message lines from servers to the app. Provided by a native plugin of its own (docs/phone.md), which reconnects by
 * itself after a lost network.
 */
export interface LinesPlugin {
  /** Reports all events of a line until it is closed, and resolves to its id; reports null when it cannot be opened. */
  open(address: LineAddress, tell: (event: LineEvent | null) => void): Promise<string>
  /**
   * Sends a message to all other listeners. Throws when it is unknown whether the message arrived. A retry with the
   * same key is delivered once.
   */
  say(said: {
    id: string
    content: unknown
    idempotencyKey: string
  }): Promise<LineMessage | { refused: string }>
  close(line: { id: string }): Promise<void>
}

export const lines = /* @__PURE__ */ registerPlugin<LinesPlugin>('Lines', {
  web: simulatedBy(async () => (await import('./simulated/lines')).simulatedLines),
})
