import { onScopeDispose, ref, watch } from 'vue'
import { lines, newIdempotencyKey, type LineAddress, type LineMessage, type LineState } from '@/kit'
import type { ApiResponse } from '@/common/reply'

interface Heard<Content> {
  onMessage?: (message: LineMessage<Content>) => void
  /** With the server's words when it refuses. */
  onState?: (state: LineState, words: string) => void
  /** Messages have been lost for good: what the page shows is to be loaded anew. */
  onMissed?: () => void
}

/**
 * Hears what a server says by itself, for as long as the page lives and the address is known. The line comes back after
 * a lost network and tells what was said meanwhile. After a refusal it stays closed until `login` is called.
 *
 *   const line = useLine<RoomMessage>(() => room.data && groupOf(room.data), { onMessage: show, onMissed: room.load })
 *   const reply = await line.say({ text: '你好' })
 *   <p v-if="line.state !== 'open'">正在连接…</p>
 */
export function useLine<Content>(
  address: () => LineAddress | undefined,
  { onMessage, onState, onMissed }: Heard<Content>,
) {
  const state = ref<LineState>('connecting')
  let opened: Promise<string> | undefined

  function open(to: LineAddress) {
    const become = (next: LineState, words = '') => {
      state.value = next
      onState?.(next, words)
    }
    const line = lines.open(to, (event) => {
      if (opened !== line) return
      if (!event) become('refused')
      else if ('state' in event) become(event.state, event.words)
      else if ('missed' in event) onMissed?.()
      else for (const message of event.messages) hear(message as LineMessage<Content>)
    })
    opened = line
    line.catch((error: unknown) => opened === line && become('refused', String(error)))
  }

  /** One message that cannot be read does not silence the others. */
  function hear(message: LineMessage<Content>) {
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
  // A new key alone is kept for the next login: it does not end a line that works.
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
    /** Logs in again after a refusal, with the key of the address as it is now. */
    login,
    /**
     * Says something to all others who listen; the speaker's own page shows it by itself. Gives nothing when nobody knows
     * whether it has arrived: said again with the same key, it arrives once.
     */
    async say(content: Content, idempotencyKey = newIdempotencyKey()): ApiResponse<LineMessage<Content>> {
      try {
        const said = await lines.say({ id: (await opened) ?? '', content, idempotencyKey })
        if ('refused' in said) return { success: false, code: 500, message: said.refused }
        return { success: true, code: 200, message: '', data: said as LineMessage<Content> }
      } catch {
        return undefined
      }
    },
  }
}
