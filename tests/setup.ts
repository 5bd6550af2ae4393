import { BroadcastChannel, threadId } from 'node:worker_threads'
import { cleanup } from '@testing-library/vue'
import { afterAll, afterEach, vi } from 'vitest'

// Each worker is a browser of its own: what one is told, the others do not hear.
Object.assign(globalThis, {
  BroadcastChannel: class extends BroadcastChannel {
    constructor(name: string) {
      super(`${name} ${threadId}`)
    }
  },
})

// A tag that no component answers to, and every other complaint of the framework, is a fault.
const { warn, error } = console
console.warn = (...words: unknown[]) => {
  if (String(words[0]).startsWith('[Vue warn]')) throw new Error(words.map(String).join(' '))
  warn(...words)
}
// So is what the app has contained and logged, but for the answers that tests have lost.
const contained: unknown[] = []
console.error = (...words: unknown[]) => {
  contained.push(...words.filter((word) => word instanceof TypeError || word instanceof RangeError))
  error(...words)
}
afterAll(() => void Object.assign(console, { warn, error }))

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  const [fault] = contained.splice(0)
  if (fault) throw fault
})
