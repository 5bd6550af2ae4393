import { computed, nextTick, shallowReactive } from 'vue'
import { clearLayers, openLayer, areTapsBlocked } from '../layers'
import type { Page } from '../pages/page'
import ChoiceSheet from './ChoiceSheet.vue'
import QuestionBox from './QuestionBox.vue'

/** Toast and loading mask share one place on the screen: the later one replaces the earlier one. */
export interface Notice {
  kind: 'none' | 'toast' | 'loading'
  text: string
  icon: 'none' | 'success' | 'error'
  /** Whether taps are kept from the page while it shows. */
  mask: boolean
}

/**
 * Labels of left buttons that only close a question, like a back press. Buttons with any other label do something, so
 * that leaving the question must not count as a tap on them. Add new labels here.
 */
export type ClosingText =
  | '不用了'
  | '保留'
  | '返回'
  | '返回查看'
  | '关闭'
  | '关闭弹框'
  | '再想想'
  | '取消'
  | '退出'
  | '我再想想'
  | '我知道了'
  | '稍后补签'
  | '稍后再试'
  | '再等等'
  | '暂不购买'
  | '暂不取消'
  | '暂不注销'

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: ClosingText
  showCancel?: boolean
  confirmColor?: string
  cancelColor?: string
  /** Confirming may cost the user money, so the other button is emphasised. */
  isRisky?: boolean
}

/** A question whose left button does something, too. */
export interface ChoiceOptions extends ModalOptions {
  otherText: string | undefined
}

export const notice = shallowReactive<Notice>({ kind: 'none', text: '', icon: 'none', mask: false })

let ending: ReturnType<typeof setTimeout> | undefined

function show(next: Notice) {
  clearTimeout(ending)
  Object.assign(notice, next)
}

export interface ToastOptions {
  icon?: Notice['icon']
  mask?: boolean
  duration?: number
}

/** Shows a text for a moment. Resolves as soon as the toast is on the screen. */
export async function toast(
  text: string,
  { icon = 'none', mask = false, duration = 2000 }: ToastOptions = {},
) {
  if (!text) return
  show({ kind: 'toast', text, icon, mask })
  ending = setTimeout(() => hide('toast'), duration)
  await nextTick()
}

export const covers = shallowReactive<{ text: string; mask: boolean }[]>([])

/** Covers the page until the returned function is called. Several covers are independent of each other. */
export function coverPage(text = '', mask = true) {
  const cover = { text, mask }
  covers.push(cover)
  show({ kind: 'loading', icon: 'none', ...cover })
  return () => {
    const at = covers.indexOf(cover)
    if (at < 0) return
    covers.splice(at, 1)
    hide('loading')
  }
}

/** The same for pages that run one action at a time. */
let uncover = () => {}
export function showLoading(text = '', mask = true) {
  const previous = uncover
  uncover = coverPage(text, mask)
  previous()
}
export const hideLoading = () => uncover()
export const hideToast = () => hide('toast')

function hide(kind: Notice['kind']) {
  if (notice.kind !== kind) return
  const cover = covers.at(-1)
  if (cover) show({ kind: 'loading', icon: 'none', ...cover })
  else notice.kind = 'none'
}

/** Whether taps and key presses are ignored at the moment. */
export const isInputBlocked = computed(
  () => areTapsBlocked.value || (notice.kind !== 'none' && notice.mask) || covers.some(({ mask }) => mask),
)

/**
 * Asks the user of a page, and resolves to whether they confirm. Without a cancel button, a back press does not close
 * the question.
 *
 *   const page = usePage()
 *   if (await modal(page, { content: '确定删除吗？' })) …
 *
 * With `otherText`, the left button does something too. The result is then the tapped button, or undefined when the
 * user leaves the question without an answer.
 *
 * The question is part of its page: it closes with the page, which counts as leaving, and never covers another one. So
 * note the page before the first request, not when the question is due.
 */
export function modal(
  page: Page | undefined,
  options: ChoiceOptions,
): Promise<'confirmed' | 'other' | undefined>
export function modal(page: Page | undefined, options: ModalOptions): Promise<boolean>
export async function modal(page: Page | undefined, options: ModalOptions) {
  const mustAnswer = options.showCancel === false
  const answer = await openLayer(page, QuestionBox, options, undefined, { mustAnswer })
  return 'otherText' in options ? answer : answer === 'confirmed'
}

/** Offers a list of choices over a page; resolves to the chosen index, or undefined. */
export const actionSheet = (page: Page | undefined, items: string[], title?: string) =>
  openLayer(page, ChoiceSheet, { items, title }, undefined)

/** Clears all feedback from the screen, for a restart of the app. */
export function clearFeedback() {
  covers.splice(0)
  notice.kind = 'none'
  clearLayers()
}
