import { cleanup } from '@testing-library/vue'
import { afterAll, afterEach, vi } from 'vitest'

// A tag that no component answers to, and every other complaint of the framework, is a fault.
const { warn } = console
console.warn = (...words: unknown[]) => {
  if (String(words[0]).startsWith('[Vue warn]')) throw new Error(words.map(String).join(' '))
  warn(...words)
}
afterAll(() => void (console.warn = warn))

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
