import { computed, nextTick, shallowReactive } from 'vue'
import { clearLayers, openLayer, areTapsBlocked } from '../layers'
import { banner } from '../phone/simulated/banner'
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

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  confirmColor?: string
  cancelColor?: string
  /** Confirming may cost the user money, so the other button is emphasised. */
  isRisky?: boolean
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

/** Asks in a dialog; resolves to true when the user confirms. Without a cancel button, only the button closes it. */
export const modal = (options: ModalOptions) =>
  options.showCancel === false ? openLayer(QuestionBox, options) : openLayer(QuestionBox, options, false)

/** Offers a list of choices; resolves to the chosen index, or undefined. */
export const actionSheet = (items: string[], title?: string) =>
  openLayer(ChoiceSheet, { items, title }, undefined)

/** Clears all feedback from the screen, for a restart of the app. */
export function clearFeedback() {
  covers.splice(0)
  notice.kind = 'none'
  clearLayers()
  banner.value = undefined
}
