import { coverPage, modal } from './feedback/feedback'
import { openLayer, watchClearing, type Answering, type AnswerOf } from './layers'
import type { Page } from './pages/page'
import { topPage } from './pages/stack'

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

/** Like `openLayer`, for a component that is loaded on demand. Until it opens, further taps are ignored. */
export async function openLazyLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  page: Page | undefined,
  load: () => Promise<{ default: Answering<Props> }>,
  props: Omit<Props, 'onAnswer'>,
  unanswered: AnswerOf<Props>,
  { mustAnswer = false } = {},
) {
  const areLayersCleared = watchClearing()
  const loadCovered = () => {
    const uncover = coverPage()
    return load().finally(uncover)
  }
  const code = await loadCode(loadCovered, { required: mustAnswer, page })
  if (areLayersCleared()) return new Promise<never>(() => {})
  return code ? openLayer(page, code.default, props, unanswered, { mustAnswer }) : unanswered
}
