declare global {
  interface Window {
    /** The request that `public/early.js` sends while the app's code loads. */
    early?: { url: string; answer: Promise<Response> }
  }
}

/** Returns the response to a prefetched request, once. */
export function takePrefetched(url: string) {
  const { early } = window
  if (early?.url !== url) return undefined
  delete window.early
  return early.answer
}

/** The first page waits up to 100 ms for it, so that it is drawn only once. */
export const prefetchedResponse = () =>
  window.early &&
  Promise.race([window.early.answer.catch(() => {}), new Promise((done) => setTimeout(done, 100))])
