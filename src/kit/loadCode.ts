import { modal } from './feedback/feedback'
import { blockTaps, layers, openLayer, watchClearing, type Answering, type AnswerOf } from './layers'
import type { Page } from './pages/page'
import { frontmost, stack, topPage } from './pages/stack'

/**
 * After a release, the server no longer has the code of the running version. Reloads the app if the server responds.
 */
export async function reloadAfterRelease() {
  if ((await fetch('/').catch(() => undefined))?.ok) location.reload()
}

/**
 * Loads code that the user needs now. If that fails, it says so and offers to reload. Resolves to undefined if the user
 * declines, which `required` rules out. The question belongs to `page`.
 */
export async function loadCode<Code>(load: () => Promise<Code>, { required = false, page = topPage() } = {}) {
  for (let isRetry = false; ; isRetry = true) {
    try {
      return await load()
    } catch (error) {
      console.error(error)
      if (isRetry) await reloadAfterRelease()
    }
    const question = { content: '加载失败，请重新加载', confirmText: '重新加载', showCancel: !required }
    if (!(await modal(page, question))) return undefined
  }
}

/** Returns a function that tells whether the user has opened a page, a sheet or a layer in the meantime. */
function watchFront() {
  const existing = new Set<unknown>([...layers, ...stack.flatMap((page) => [page, ...page.overlays])])
  return () => !existing.has(frontmost.value)
}

/**
 * Like `openLayer`, for a component that is loaded on demand. Loading may take long, so the app stays usable. A layer of
 * a page counts as left without an answer if the user has opened something else by then, unless `mustAnswer`.
 */
export async function openLazyLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  page: Page | undefined,
  load: () => Promise<{ default: Answering<Props> }>,
  props: Omit<Props, 'onAnswer'>,
  unanswered: AnswerOf<Props>,
  { mustAnswer = false } = {},
) {
  // The second tap of a double tap.
  blockTaps()
  const areLayersCleared = watchClearing()
  const hasMovedOn = watchFront()
  const isUnwanted = () => page !== undefined && !mustAnswer && hasMovedOn()
  const loadWanted = () =>
    load().catch((error) => {
      if (!isUnwanted()) throw error
    })
  const code = await loadCode(loadWanted, { required: mustAnswer, page })
  if (areLayersCleared()) return new Promise<never>(() => {})
  if (!code || isUnwanted()) return unanswered
  return openLayer(page, code.default, props, unanswered, { mustAnswer })
}
