import { watch } from 'vue'
import { afterPaint } from '../afterPaint'
import { navigateBack, openPage, pressBack, stack, type Entry } from './stack'

/**
 * Keeps the browser's history alike to the page stack: an entry a page, and one below them that catches a back
 * press on the first page. An entry's state holds the stack up to its page, so that a reload finds them all.
 *
 * The stack changes at once; the history follows one step at a time, since the browser answers a step only later.
 */
export const pagesHere = () => (Array.isArray(history.state) ? (history.state as Entry[]) : [])
/** The place in the stack of the page that the browser stands at; -1 below the first. */
const place = () => pagesHere().length - 1

/** The pages that have an entry. */
let written: number[] = []
/** The place at which the browser stood last. */
let last = -1
let following = false
let arrived: (() => void) | undefined
/** While another document may be on its way. Links to other apps begin the same, and leave this one where it is. */
let leaving: Promise<void> | undefined

export function followHistory() {
  written = pagesHere().map(({ id }) => id)
  last = place()
  addEventListener('popstate', () => {
    const back = last - place()
    last = place()
    if (arrived) arrived()
    else void turn(back)
  })
  addEventListener('beforeunload', () => {
    const departure = (leaving = new Promise((over) => setTimeout(over, 3000)))
    void departure.then(() => leaving === departure && (leaving = undefined))
  })
  watch(stack, () => afterPaint(follow))
  // Browsers take their time for an entry, and the first page has better use for it.
  setTimeout(follow, 500)
}

/** The person turned the pages with the browser's own buttons. */
async function turn(back: number) {
  if (back === 1) pressBack()
  else if (back > 1) await navigateBack(back)
  // Forward, to a page that has been closed.
  else if (back < 0) await openPage(location.pathname + location.search)
  void follow()
}

async function follow() {
  if (following) return
  following = true
  for (;;) {
    const top = stack.length - 1
    const next = stack.findIndex((page, index) => page.id !== written[index])
    const page = stack[next]
    if (!page) {
      if (place() === top) break
      await step(top - place())
    } else if (place() === next || place() === next - 1) {
      const entries = stack.slice(0, next + 1).map(({ id, address }): Entry => ({ id, address }))
      if (place() === next) history.replaceState(entries, '', page.address)
      else history.pushState(entries, '', page.address)
      written = [...written.slice(0, next), page.id]
      last = next
    } else await step(next - 1 - place())
  }
  following = false
}

/**
 * A foreign page in a frame has entries of its own: a step over one of them tells nothing and needs another. None is
 * made while the app is being left: it would call off the load of the next document.
 */
function step(by: number) {
  if (leaving) return leaving
  return new Promise<void>((done) => {
    arrived = () => {
      clearTimeout(silence)
      arrived = undefined
      done()
    }
    const silence = setTimeout(arrived, 400)
    history.go(by)
  })
}
