import { navigateBack, openPage, pressBack, stack, stackWatchers } from './stack'

/**
 * Keeps the browser's history alike to the page stack: an entry a page, and one below them that catches a back
 * press on the first page. The stack changes at once; the history follows, one step at a time, since the browser
 * answers a step back only later.
 */
interface Mark {
  depth: number
}

/** Addresses in the browser's history from the first page of this run on, and the depth of the first. */
let written: { id: number; address: string }[] = []
let base = 1
let running = false
let awaited: (() => void) | undefined

const depthNow = () => (history.state as Mark | null)?.depth

export function followHistory() {
  const depth = depthNow()
  if (depth) base = depth
  else {
    history.replaceState({ depth: 0 } satisfies Mark, '')
    history.pushState({ depth: 1 } satisfies Mark, '')
  }
  addEventListener('popstate', () => {
    if (awaited) {
      awaited()
      awaited = undefined
    } else void turned(depthNow() ?? 0)
  })
  stackWatchers.add(() => void follow())
}

/** The person turned the pages with the browser's own buttons. */
async function turned(depth: number) {
  const top = base + written.length - 1
  if (depth > top) {
    // Forward to a page that has been closed: it opens anew in the place that the browser kept.
    const page = await openPage(location.pathname + location.search)
    if (!page) await step(top - depth)
    return
  }
  if (depth < base && depth > 0) {
    // Back to a page of an earlier run, before a reload.
    base = depth
    written = []
    await openPage(location.pathname + location.search, 'reLaunch')
    return
  }
  if (stack.length < 2) {
    await step(top - depth)
    pressBack()
    return
  }
  const gone = written.splice(Math.max(1, depth - base + 1))
  if (gone.length > 1) await navigateBack(gone.length)
  else if (!pressBack()) {
    written.push(...gone)
    await step(top - depth)
  }
}

function step(by: number) {
  return new Promise<void>((done) => {
    awaited = done
    history.go(by)
  })
}

async function follow() {
  if (running) return
  running = true
  try {
    for (;;) {
      const wanted = stack.map(({ id, address }) => ({ id, address }))
      const same = wanted.findIndex((page, index) => written[index]?.id !== page.id)
      const kept = same < 0 ? wanted.length : same
      if (!wanted.length || (kept === wanted.length && written.length === kept)) return
      const last = Math.max(0, Math.min(kept, wanted.length - 1))
      if (written.length - 1 > last) {
        await step(last - (written.length - 1))
        written.length = last + 1
        continue
      }
      const page = wanted[last]!
      const mark = { depth: base + last } satisfies Mark
      if (written.length > last || (last === 0 && !written.length))
        history.replaceState(mark, '', page.address)
      else history.pushState(mark, '', page.address)
      written[last] = page
    }
  } finally {
    running = false
  }
}
