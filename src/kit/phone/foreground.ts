import { emitPageEvent } from '../pages/page'
import { topPage } from '../pages/stack'

/** What covers the app: the phone has put it away, or a played app stands before it. */
const covers = new Set<'system' | 'app'>()
const listeners = new Set<() => void>()

/** Runs each time the app comes to the front again; not at its start. Gives the function that ends it. */
export function onForeground(run: () => void) {
  listeners.add(run)
  return () => void listeners.delete(run)
}

/** An app that goes to the back hides its page, and shows it when it returns. */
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

/** What the person does in another app meanwhile. */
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
