import { modal } from './feedback/feedback'
import { openLayer, watchClearing, type Answering, type AnswerOf } from './layers'

/** After a release, the server no longer has the code of the running version. Reloads the app if the server responds. */
export async function reloadAfterRelease() {
  if ((await fetch('/').catch(() => undefined))?.ok) location.reload()
}

/**
 * Loads code that the user needs now. If that fails, it says so and offers to reload. Resolves to undefined if the user
 * declines, which `required` rules out.
 */
export async function loadCode<Code>(load: () => Promise<Code>, { required = false } = {}) {
  for (let isRetry = false; ; isRetry = true) {
    try {
      return await load()
    } catch (error) {
      console.error(error)
      if (isRetry) await reloadAfterRelease()
    }
    const question = { content: '加载失败，请重新加载', confirmText: '重新加载', showCancel: !required }
    if (!(await modal(question))) return undefined
  }
}

/** Like `openLayer`, for a component that is loaded on demand. */
export async function openLazyLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  load: () => Promise<{ default: Answering<Props> }>,
  props: Omit<Props, 'onAnswer'>,
  ...onBack: [answer?: AnswerOf<Props>]
) {
  const areLayersCleared = watchClearing()
  const code = await loadCode(load, { required: !onBack.length })
  if (areLayersCleared()) return new Promise<never>(() => {})
  return code ? openLayer(code.default, props, ...onBack) : (onBack[0] as AnswerOf<Props>)
}
