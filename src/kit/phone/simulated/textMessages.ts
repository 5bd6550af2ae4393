import { showBanner, type PushMessage } from './banner'
import { isSimulated } from './standIn'

/**
 * Browsers receive no SMS: the stand-in backend attaches it to its response, and the simulated phone shows it. As on a
 * phone, a tap enters the code into the focused field.
 */
export function simulateTextMessages() {
  if (!isSimulated()) return () => {}
  const originalFetch = window.fetch
  window.fetch = async (...args) => {
    const reply = await originalFetch(...args)
    const message = reply.headers.get('x-phone-message')
    if (message) void receive(JSON.parse(decodeURIComponent(message)) as PushMessage)
    return reply
  }
  return () => void (window.fetch = originalFetch)
}

async function receive(message: PushMessage) {
  const tapped = await showBanner(message)
  const field = document.querySelector<HTMLInputElement>('.page--top input[autocomplete="one-time-code"]')
  const code = /\d{4,}/.exec(message.text)?.[0]
  if (!tapped || !field || !code) return
  field.value = code
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
