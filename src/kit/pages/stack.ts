import { markRaw, nextTick, shallowReactive } from 'vue'
import { closeTop } from '../feedback/feedback'
import { addressOf, readAddress } from './address'
import { createPage, tell, type Page, type Route } from './page'

export type OpenMethod = 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'

interface Frame {
  findRoute: (path: string) => Route | undefined
  /** The page that opens when there is nowhere to go back to. */
  home: string
  /** A back press on a page that leaves the app. */
  onExitPress: () => void
}

/** How a page comes and goes; the frame plays it. */
export type Motion = (
  kind: 'push' | 'pop' | 'fade' | 'none',
  upper: Page,
  lower: Page | undefined,
) => Promise<void>

let frame: Frame
let play: Motion = async () => {}

/** Every living page in the order of its making, so that none ever changes its place in the document. */
export const pages: Page[] = shallowReactive([])

/** The page stack, bottom first. */
export const stack: Page[] = shallowReactive([])

/** Told after every change of the stack. */
export const stackWatchers = new Set<() => void>()

export function setUpPages(given: Frame) {
  frame = given
}

export function setMotion(given: Motion) {
  play = given
}

export const topPage = () => stack.at(-1)

/** Waits this long for a page's code before the page comes in empty. */
const patience = 80

/**
 * Opens a page. Gives nothing when the stack refuses: an unknown address, a tab page that is not reached by
 * tab switching, or the other way round.
 */
export async function openPage(address: string, method: OpenMethod = 'navigateTo', handed?: unknown) {
  const from = topPage()
  const { path, query } = readAddress(address, from?.route.path)
  const route = frame.findRoute(path)
  // A relaunch reaches every page, tab pages included.
  if (!route || (method !== 'reLaunch' && (method === 'switchTab') !== route.isTab)) {
    console.warn(`${method} cannot open ${address}`)
    return undefined
  }

  const kept =
    method === 'switchTab' && pages.find((page) => page.route === route && page.place !== 'leaving')
  if (kept && kept === from) return kept
  const page = kept || createPage(route, query, addressOf(path, query), handed)
  if (!kept) {
    const loaded = loadPage(page)
    await Promise.race([loaded, new Promise((done) => setTimeout(done, patience))])
  }
  await put(page, method)
  if (kept) tell(page, 'show')
  return page
}

/** Brings the page's code; called again when it failed. */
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

async function put(page: Page, method: OpenMethod) {
  const from = topPage()
  const gone =
    method === 'navigateTo'
      ? []
      : method === 'redirectTo'
        ? stack.slice(-1)
        : stack.filter((other) => other !== page)
  // A tab page that another tab covers keeps its state.
  const resting = method === 'switchTab' ? gone.filter((other) => other.route.isTab) : []
  if (method === 'reLaunch') gone.push(...pages.filter((other) => other.place === 'resting'))

  stack.splice(0, stack.length, ...stack.filter((other) => other !== page && !gone.includes(other)), page)
  if (!pages.includes(page)) pages.push(page)
  arrange()
  if (from && from !== page) tell(from, 'hide')
  for (const other of gone) other.place = resting.includes(other) ? 'resting' : 'leaving'
  await nextTick()

  const kind = method === 'switchTab' || !from ? 'none' : page.route.fade ? 'fade' : 'push'
  void play(kind, page, from).then(() => gone.filter((other) => other.place === 'leaving').forEach(remove))
}

/** Goes back; from a page with nothing below it, to the home page. */
export async function navigateBack(steps = 1) {
  const from = topPage()
  if (!from || steps < 1) return
  if (stack.length < 2) {
    if (!from.route.isTab) await openPage(frame.home, 'reLaunch')
    return
  }
  const gone = stack.splice(Math.max(1, stack.length - steps))
  for (const page of gone) page.place = 'leaving'
  arrange()
  tell(from, 'hide')
  const page = topPage()
  if (page) tell(page, 'show')
  await nextTick()
  void play('pop', from, page).then(() => gone.forEach(remove))
}

/** The back key, the browser's back button and the edge swipe. Answers whether a page went. */
export function pressBack() {
  const page = topPage()
  if (closeTop() || !page) return false
  if (tell(page, 'backPress').some((taken) => taken === true)) return false
  if (page.route.leavesApp) {
    frame.onExitPress()
    return false
  }
  void navigateBack()
  return true
}

function arrange() {
  stack.forEach((page, index) => {
    page.level = index + 1
    page.place = index === stack.length - 1 ? 'top' : 'below'
  })
  for (const watcher of stackWatchers) watcher()
}

function remove(page: Page) {
  const at = pages.indexOf(page)
  if (at < 0) return
  tell(page, 'unload')
  pages.splice(at, 1)
}

/** Closes every page, for a restart of the app. */
export function clearPages() {
  stack.splice(0)
  for (const page of [...pages]) remove(page)
}
