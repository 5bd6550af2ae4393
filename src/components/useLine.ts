import { onScopeDispose, ref, watch } from 'vue'
import { lines, newIdempotencyKey, type LineAddress, type LineMessage, type LineState } from '@/kit'
import type { ApiResponse } from '@/common/reply'

interface LineHandlers<Content> {
  onMessage?: (message: LineMessage<Content>) => void
  /** Called when the state changes. `words` is the server's message after a refusal. */
  onState?: (state: LineState, words: string) => void
  /** Called when messages have been lost for good and the page must reload its data. */
  onMissed?: () => void
}

/**
 * Receives messages that a server pushes over a line, for example from a live room. The line is open while the page
 * exists and the address is known. After a network failure it reconnects and delivers the missed messages. After a
 * refusal it stays closed until `login` is called.
 *
 *   const line = useLine<RoomMessage>(() => room.data && groupOf(room.data), { onMessage: show, onMissed: room.load })
 *   const reply = await line.say({ text: '你好' })
 *   <p v-if="line.state !== 'open'">正在连接…</p>
 */
export function useLine<Content>(
  address: () => LineAddress | undefined,
  { onMessage, onState, onMissed }: LineHandlers<Content>,
) {
  const state = ref<LineState>('connecting')
  let opened: Promise<string> | undefined

  function open(to: LineAddress) {
    const changeState = (next: LineState, words = '') => {
      state.value = next
      onState?.(next, words)
    }
    const line = lines.open({ ...to }, (event) => {
      if (opened !== line) return
      if (!event) changeState('refused')
      else if ('state' in event) changeState(event.state, event.words)
      else if ('missed' in event) onMissed?.()
      else for (const message of event.messages) receive(message as LineMessage<Content>)
    })
    opened = line
    line.catch((error: unknown) => opened === line && changeState('refused', String(error)))
  }

  /** An error in one message must not stop the others. */
  function receive(message: LineMessage<Content>) {
    try {
      onMessage?.(message)
    } catch (error) {
      console.error(error)
    }
  }

  function close() {
    opened?.then((id) => lines.close({ id })).catch(() => {})
    opened = undefined
    state.value = 'connecting'
  }

  let isDisposed = false
  function login() {
    close()
    const to = isDisposed ? undefined : address()
    if (to) open(to)
  }
  // A changed key alone does not reopen a working line. The next login uses it.
  watch(
    () => {
      const { line, userId } = address() ?? {}
      return `${line} ${userId}`
    },
    login,
    { immediate: true },
  )
  onScopeDispose(() => {
    isDisposed = true
    close()
  })

  return {
    get state() {
      return state.value
    },
    /** Logs in again after a refusal, with the current key of the address. */
    login,
    /**
     * Sends a message to all other members of the line. The sender's own page must show it itself. Resolves to
     * undefined when it is unclear whether the message arrived. Sending it again with the same key delivers it only
     * once.
     */
    async say(content: Content, idempotencyKey = newIdempotencyKey()): ApiResponse<LineMessage<Content>> {
      try {
        const response = await lines.say({ id: (await opened) ?? '', content, idempotencyKey })
        if ('refused' in response) return { success: false, code: 500, message: response.refused }
        return { success: true, code: 200, message: '', data: response as LineMessage<Content> }
      } catch {
        return undefined
      }
    },
  }
}
