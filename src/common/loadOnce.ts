import { responseOf } from './reply'

/**
 * Wraps a request that several callers wait for. It is sent once; after a failure, the next call sends it again.
 * Resolves to whether it succeeded. `renew` repeats it when the data may have changed.
 */
export function loadOnce(ask: () => Promise<boolean>) {
  let answer: Promise<boolean> | undefined
  async function attempt() {
    const known = (await responseOf(ask())) ?? false
    if (!known) answer = undefined
    return known
  }
  return Object.assign(() => (answer ??= attempt()), {
    renew: () => (answer = answer ? answer.then(attempt) : attempt()),
  })
}
