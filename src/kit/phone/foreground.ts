import { emitPageEvent } from '../pages/page'
import { topPage } from '../pages/stack'

/** Reasons why the app is in the background: the phone hides it, or a simulated app covers it. */
const covers = new Set<'system' | 'app'>()
const listeners = new Set<() => void>()

/** Runs each time the app returns to the foreground, but not at its start. Returns a function that unsubscribes. */
export function onForeground(run: () => void) {
  listeners.add(run)
  return () => void listeners.delete(run)
}

/** The top page is hidden while the app is in the background, and shown when it returns. */
function coverApp(by: 'system' | 'app', covered: boolean) {
  const before = covers.size
  if (covered) covers.add(by)
  else covers.delete(by)
  const page = topPage()
  if (!before && covers.size && page) emitPageEvent(page, 'hide')
  if (before && !covers.size) {
    if (page) emitPageEvent(page, 'show')
    for (const listener of listeners) listener()
  }
}

/** Runs something during which another app is in the foreground. */
export async function whileInOtherApp<Result>(run: () => Promise<Result>) {
  coverApp('app', true)
  try {
    return await run()
  } finally {
    coverApp('app', false)
  }
}

export function followForeground() {
  const follow = () => coverApp('system', document.hidden)
  document.addEventListener('visibilitychange', follow)
  return () => {
    document.removeEventListener('visibilitychange', follow)
    covers.clear()
    listeners.clear()
  }
}
