import { responseOf } from './reply'

/**
 * Wraps a request that several callers wait for. It is sent once; after a failure, the next call sends it again.
 * Resolves to whether it succeeded. `renew` repeats it when the data may have changed.
 */
export function loadOnce(load: () => Promise<boolean>) {
  let answer: Promise<boolean> | undefined
  async function attempt() {
    const succeeded = (await responseOf(load())) ?? false
    if (!succeeded) answer = undefined
    return succeeded
  }
  return Object.assign(() => (answer ??= attempt()), {
    renew: () => (answer = answer ? answer.then(attempt) : attempt()),
  })
}
