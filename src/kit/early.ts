declare global {
  interface Window {
    /** What `public/early.js` has asked for while the app's code was on its way. */
    early?: { url: string; answer: Promise<Response> }
  }
}

/** The answer to a request that has been sent already. It is given once. */
export function takePrefetched(url: string) {
  const { early } = window
  if (early?.url !== url) return undefined
  delete window.early
  return early.answer
}

/** The first page waits a moment for it: otherwise it would be drawn twice. */
export const prefetchedResponse = () =>
  window.early &&
  Promise.race([window.early.answer.catch(() => {}), new Promise((done) => setTimeout(done, 100))])
