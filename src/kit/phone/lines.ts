import { registerPlugin } from '@capacitor/core'
import { simulatedBy } from './simulated/standIn'

/** Where messages come from, such as the group of a live room, and who listens. A server names it in a reply. */
export interface LineAddress {
  line: string
  userId: string
  /** By which the line knows him: his signature or token. */
  key: string
}

export interface LineMessage<Content = unknown> {
  id: string
  /** Nobody, when the server itself speaks. */
  from?: { id: string; name: string }
  /** In ms since 1970. */
  at: number
  content: Content
}

/** "refused" is the end: the server does not let this user listen. All others come and go with the network. */
export type LineState = 'connecting' | 'open' | 'offline' | 'refused'

export type LineEvent =
  | { state: LineState; words?: string }
  | { messages: LineMessage[] }
  /** The network was away for so long that the server no longer has all that was said. */
  | { missed: true }

/**
 * Lines on which servers speak to the app. An app brings them as a plugin of its own (docs/phone.md), which comes back
 * by itself after a lost network.
 */
export interface LinesPlugin {
  /** Tells all that happens on a line until it is closed, and gives its id; nothing when it cannot be opened. */
  open(address: LineAddress, tell: (event: LineEvent | null) => void): Promise<string>
  /**
   * Says something to all others who listen. Fails when nobody knows whether it has arrived; said again with the same
   * key, it arrives once.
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
