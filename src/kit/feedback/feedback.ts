import { nextTick, shallowReactive, shallowRef } from 'vue'
import { layers } from '../layers'

/** Toast and loading mask share one place on the screen: the later one replaces the other. */
export interface Notice {
  kind: 'none' | 'toast' | 'loading'
  text: string
  icon: 'none' | 'success' | 'error'
  /** Taps do not reach the page while it shows. */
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
}

interface Question {
  id: number
  answer: (value: number) => void
}
export type ModalQuestion = Question & ModalOptions
export type SheetQuestion = Question & { title?: string; items: string[] }

export const notice = shallowReactive<Notice>({ kind: 'none', text: '', icon: 'none', mask: false })
export const modals = shallowReactive<ModalQuestion[]>([])
export const sheets = shallowReactive<SheetQuestion[]>([])

let ending: ReturnType<typeof setTimeout> | undefined
let lastId = 0

export const shielded = shallowRef(false)
let lifting: ReturnType<typeof setTimeout> | undefined

/**
 * For a moment taps reach nothing. For what opens and closes over a page: the second tap of a double tap was not
 * meant for what stands there now.
 */
export function shield() {
  shielded.value = true
  clearTimeout(lifting)
  lifting = setTimeout(() => (shielded.value = false), 350)
}

function show(next: Notice) {
  clearTimeout(ending)
  Object.assign(notice, next)
}

export interface ToastOptions {
  icon?: Notice['icon']
  mask?: boolean
  duration?: number
}

/** Shows a text for a moment. The promise is kept as soon as the toast stands on the screen. */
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

/** Covers the page until what it gives back is called. Of several covers each lasts for itself. */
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

/** The same for a page that does one thing at a time. */
let uncover = () => {}
export function showLoading(text = '', mask = true) {
  const former = uncover
  uncover = coverPage(text, mask)
  former()
}
export const hideLoading = () => uncover()
export const hideToast = () => hide('toast')

function hide(kind: Notice['kind']) {
  if (notice.kind !== kind) return
  const cover = covers.at(-1)
  if (cover) show({ kind: 'loading', icon: 'none', ...cover })
  else notice.kind = 'none'
}

/** Asks in a dialog; true when the person confirms. */
export async function modal(options: ModalOptions) {
  return (await ask(modals, options)) === 1
}

/** Offers a list from below; gives the index of the choice, or nothing. */
export async function actionSheet(items: string[], title?: string) {
  const choice = await ask(sheets, { items, title })
  return choice < 0 ? undefined : choice
}

function ask<Asked extends object>(open: (Question & Asked)[], asked: Asked) {
  return new Promise<number>((done) => {
    const id = ++lastId
    const answer = (value: number) => {
      const at = open.findIndex((question) => question.id === id)
      if (at >= 0) open.splice(at, 1)
      shield()
      done(value)
    }
    open.push({ ...asked, id, answer })
    shield()
  })
}

/** A back press closes what lies on top. Answers whether anything lay over the pages. */
export function closeTop() {
  const [sheet, question, layer] = [sheets.at(-1), modals.at(-1), layers.at(-1)]
  if (sheet) sheet.answer(-1)
  else if (question) {
    // One that leaves no choice stays.
    if (question.showCancel !== false) question.answer(0)
  } else if (layer) layer.back()
  else return false
  return true
}

/** Takes everything off the screen, for a restart of the app. */
export function clearFeedback() {
  covers.splice(0)
  notice.kind = 'none'
  layers.splice(0)
  for (const question of [...modals, ...sheets]) question.answer(-1)
}
