import { afterEach, vi } from 'vitest'

// A tag that no component answers to, and every other complaint of the framework, is a fault.
const warn = console.warn
console.warn = (...words: unknown[]) => {
  if (String(words[0]).startsWith('[Vue warn]')) throw new Error(words.map(String).join(' '))
  warn(...words)
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
