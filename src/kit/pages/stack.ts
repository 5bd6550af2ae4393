import { computed, markRaw, nextTick, shallowReactive } from 'vue'
import { layers, blockTaps, type Overlay } from '../layers'
import { addressOf, readAddress } from './address'
import { clearPageState, writePageState, readPageState } from './pageState'
import { createPage, nextPageId, emitPageEvent, type Page, type Route } from './page'

export type OpenMethod = 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'

interface Frame {
  findRoute: (path: string) => Route | undefined
  /** The tab page that opens when there is nowhere to go back to. */
  home: string
  /** A back press on a page that leaves the app. */
  onExitPress: () => void
}

type MotionKind = 'push' | 'pop' | 'fade' | 'none'

/** How a page comes and goes; the frame plays it. */
export type Motion = (kind: MotionKind, upper: Page, lower: Page | undefined) => Promise<void>

/** A page as the browser remembers it over a reload. */
export type Entry = Pick<Page, 'id' | 'address'>

let frame: Frame
let play: Motion = async () => {}

/** Every living page in the order of its making, so that none ever changes its place in the document. */
export const pages: Page[] = shallowReactive([])

/** The page stack, bottom first. */
export const stack: Page[] = shallowReactive([])

export function setUpPages(given: Frame) {
  frame = given
}

export function setMotion(given: Motion) {
  play = given
}

export const topPage = () => stack.at(-1)

/** What the person deals with: what lies over all pages, or over the top one, or this page itself. */
export const frontmost = computed(() => layers.at(-1) ?? topPage()?.overlays.at(-1) ?? topPage())

/** Closes what lies over the page, if that lets itself be closed. Answers whether anything lay there. */
export function closeOverlay() {
  const front = frontmost.value
  if (!front || front === topPage()) return false
  ;(front as Overlay).close()
  return true
}

/**
 * Opens a page. Gives nothing when the stack refuses: an unknown address, a tab page above another page, or another
 * page among the tabs.
 */
export async function openPage(address: string, method: OpenMethod = 'navigateTo', handed?: unknown) {
  const from = topPage()
  const { path, query } = readAddress(address, from?.route.path)
  const route = frame.findRoute(path)
  // A tab page takes nobody's place: its tab comes to the front.
  const how = method === 'redirectTo' && route?.isTab ? 'switchTab' : method
  // A relaunch reaches every page, tab pages included.
  if (!route || (how !== 'reLaunch' && (how === 'switchTab') !== route.isTab)) {
    console.warn(`${method} cannot open ${address}`)
    return undefined
  }

  const living = how === 'switchTab' && pages.find((page) => page.route === route && page.place !== 'leaving')
  const page =
    living || createPage({ id: nextPageId(), route, query, address: addressOf(path, query), handed })
  const below = {
    navigateTo: stack,
    redirectTo: stack.filter((other) => other !== from),
    reLaunch: [],
    switchTab: [],
  }[how]
  const fades = route.fade && !from?.route.isTab
  const kind = !from ? 'none' : fades ? 'fade' : how === 'switchTab' ? 'none' : 'push'
  if (kind !== 'none') blockTaps()
  if (how === 'redirectTo') successor = { page, since: Date.now() }
  if (handed !== undefined) writePageState(page.id, 'handed', handed)
  await restack(below, page, kind, how === 'reLaunch')
  return page
}

/** Goes back; from a page with nothing below it, to the home page. */
export async function navigateBack(steps = 1) {
  const below = stack.slice(0, Math.max(0, stack.length - 1 - steps))
  const page = stack[below.length]
  if (page && page !== topPage()) await restack(below, page, 'pop')
  else if (steps && page && !page.route.isTab) await openPage(frame.home, 'switchTab')
}

/** The last page that took the place of another. */
let successor: { page: Page; since: number } | undefined

/** The back key, the browser's back button and the edge swipe. Answers whether a page went. */
export function pressBack() {
  const page = topPage()
  if (closeOverlay() || !page) return false
  // It was meant for the page before. What this one tells, such as that something has been ordered, nobody has read yet.
  if (successor?.page === page && Date.now() - successor.since < 400) return false
  if (emitPageEvent(page, 'backPress').some((taken) => taken === true)) return false
  if (page.route.leavesApp) {
    frame.onExitPress()
    return false
  }
  void navigateBack()
  return true
}

/**
 * Puts a value where the page below reads it with `usePageState`. After a reload of the app that page is only made once it is
 * seen again, and hears no event until then.
 */
export function setPageStateBelow(name: string, value: unknown) {
  const below = stack.at(-2)
  if (below) writePageState(below.id, name, value)
}

/** Opens the pages that stood here before the app was loaded anew, each with what it had kept. */
export async function reopenPages(entries: Entry[]) {
  const reopened = entries.flatMap(({ id, address }) => {
    const { path, query } = readAddress(address)
    const route = frame.findRoute(path)
    return route ? createPage({ id, route, query, address, handed: readPageState(id, 'handed') }) : []
  })
  const top = reopened.pop()
  if (top) await restack(reopened, top, 'none')
  return top
}

/**
 * Somebody else uses the app: the page on top stays, and nothing that the others showed. Tabs open anew when their
 * turn comes, the rest closes, but for pages that were opened since the others had left: their id is above `left`.
 */
export async function resetPages(left = nextPageId()) {
  const top = topPage()
  if (!top) return
  const below = stack.slice(0, -1).flatMap((page) => {
    const { route } = page
    if (page.id > left) return page
    return route.isTab
      ? createPage({ id: nextPageId(), route, query: {}, address: route.path, handed: undefined })
      : []
  })
  await restack(below, top, 'none', true)
}

/** Closes pages below the one on top that have done their work, so that nobody goes back to them. */
export async function closePagesBelow(isOver: (page: Page) => boolean) {
  const top = topPage()
  if (top)
    await restack(
      stack.slice(0, -1).filter((page) => !isOver(page)),
      top,
      'none',
    )
}

/** Brings the page's code. The frame asks for it, and again when it failed. */
export async function loadPage(page: Page) {
  page.loading = 'running'
  try {
    page.component = markRaw(await page.route.load())
    page.loading = 'done'
  } catch (error) {
    console.error(error)
    page.loading = 'failed'
  }
}

/** Makes these pages the stack. Those that leave it close; tab pages rest instead, unless the app begins anew. */
async function restack(below: Page[], top: Page, kind: MotionKind, anew = false) {
  const from = topPage()
  const next = [...below, top]
  stack.splice(0, stack.length, ...next)
  pages.push(...next.filter((page) => !pages.includes(page)))
  next.forEach((page, index) => {
    page.level = index + 1
    page.place = page === top ? 'top' : 'below'
  })
  const gone = pages.filter((page) => !next.includes(page) && page.place !== 'leaving')
  const closed = gone.filter((page) => anew || !page.route.isTab)
  for (const page of gone) page.place = closed.includes(page) ? 'leaving' : 'resting'

  if (from && from !== top) emitPageEvent(from, 'hide')
  for (const page of closed) {
    emitPageEvent(page, 'unload')
    // The browser writes its history a moment later: until then, a reload brings the page back as it was.
    setTimeout(() => clearPageState(page.id), 1000)
  }
  // The components of a new page hear of it when they are mounted.
  if (from !== top) emitPageEvent(top, 'show')

  // Of the closed pages only the one that was on top is still seen, while it moves.
  for (const page of closed) if (page !== from) remove(page)
  if (!from || from === top) return
  if (kind !== 'pop') from.level = Math.min(from.level, top.level - 1)
  await nextTick()
  const moved = kind === 'pop' ? play(kind, from, top) : play(kind, top, from)
  void moved.then(() => closed.includes(from) && remove(from))
}

function remove(page: Page) {
  const at = pages.indexOf(page)
  if (at >= 0) pages.splice(at, 1)
}

/** Closes every page, for a restart of the app. */
export function clearPages() {
  stack.splice(0)
  for (const page of pages.splice(0)) {
    emitPageEvent(page, 'unload')
    clearPageState(page.id)
  }
}
