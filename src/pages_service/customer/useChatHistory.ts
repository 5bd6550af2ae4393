import { ref } from 'vue'
import { serviceChat, type ChatMessage } from '@/kit'
import { readChatTime } from './texts'

const pageSize = 15
const timeOf = ({ when }: ChatMessage) => readChatTime(when)?.getTime() ?? 0

/** The messages that were sent and received, oldest first. */
export function useChatHistory() {
  const messages = ref<ChatMessage[]>([])
  /** Whether there are earlier messages. */
  const hasOlder = ref(false)
  let loadedPages = 0

  /** Merges messages by id. Those of the same second keep the order in which they are given. */
  function add(received: ChatMessage[], { atStart = false } = {}) {
    const ids = received.map(({ _id }) => _id)
    const others = messages.value.filter(({ _id }) => !ids.includes(_id))
    const all = atStart ? [...received, ...others] : [...others, ...received]
    messages.value = all.sort((a, b) => timeOf(a) - timeOf(b))
  }

  /** Returns the delivered messages of a page, oldest first, or undefined if the service has none to show. */
  async function load(pageNumber: number) {
    const { status, messages: received } = await serviceChat.getMessages({ pageNumber })
    if (!status) return undefined
    return {
      page: received.filter(({ sendState }) => sendState !== 'sending').toReversed(),
      isFull: received.length === pageSize,
    }
  }

  return {
    messages,
    hasOlder,
    add,
    async loadLatest() {
      const loaded = await load(1)
      if (!loaded) return
      const { page, isFull } = loaded
      const isShown = ({ _id }: ChatMessage) => messages.value.some((each) => each._id === _id)
      // At the start, for another user, or after so many missed messages that some of them are on the next page.
      if (!page.some(isShown)) {
        messages.value = []
        loadedPages = 1
        hasOlder.value = isFull
      }
      add(page)
    },
    async loadOlder() {
      // Messages of this visit have moved the earlier ones to later pages.
      loadedPages = Math.max(loadedPages, Math.floor(messages.value.length / pageSize))
      const loaded = await load(loadedPages + 1)
      if (!loaded) return
      if (loaded.isFull) loadedPages++
      add(loaded.page, { atStart: true })
      hasOlder.value = loaded.isFull
    },
  }
}
