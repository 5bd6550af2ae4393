import { responseOf } from './reply'

/**
 * A question that something waits for. It is asked once; a failed one is asked again as soon as somebody needs the
 * answer. Tells whether it has been answered. `renew` asks again for what may have changed since.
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
