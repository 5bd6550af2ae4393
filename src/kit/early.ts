import { wait } from './wait'

declare global {
  interface Window {
    /** The request that `public/early.js` sends while the app's code loads. Empty if the app has started before. */
    early?: { url?: string; answer?: Promise<Response> }
  }
}

/** Returns the response to a prefetched request, once. */
export function takePrefetched(url: string) {
  const { early } = window
  if (early?.url !== url) return undefined
  window.early = {}
  return early.answer
}

/**
 * Called when the app starts. The first page waits up to 100 ms for the response, so that it is drawn only once. From
 * now on the app sends its requests itself: a cached app can start before `public/early.js` has loaded.
 */
export function prefetchedResponse() {
  window.early ??= {}
  return Promise.race([window.early.answer?.catch(() => {}), wait(100)])
}
