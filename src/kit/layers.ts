import { markRaw, shallowReactive, shallowRef, type Component } from 'vue'
import type { Page } from './pages/page'

/** An element that lies over one page or over all pages. */
export interface Overlay {
  /** Called by a back press or Escape. Some overlays ignore it until they are answered. */
  close: () => void
}

/** An overlay that is opened by `openLayer`: a question, a picture, a screen of the phone. */
export interface Layer extends Overlay {
  id: number
  component: Component
  props: object
  answer: (value: never) => void
  /** Answers as if the user had left it without an answer. */
  leave: () => void
}

export const isLayer = (overlay: Overlay): overlay is Layer => 'component' in overlay

/** Layers over all pages, in the order in which they were opened. Those of a page are among its `overlays`. */
export const layers = shallowReactive<Layer[]>([])
let lastId = 0
let clearings = 0

/** Removes all layers, including those whose code is still loading. Their promises never resolve. */
export function clearLayers() {
  clearings++
  layers.splice(0)
  areTapsBlocked.value = false
}

/** Returns a function that tells whether all layers have been removed in the meantime. */
export function watchClearing() {
  const before = clearings
  return () => clearings !== before
}

/** Leaves the layers of a page that closes. */
export const leaveLayers = ({ overlays }: Page) =>
  overlays
    .filter(isLayer)
    .reverse()
    .forEach((layer) => layer.leave())

export const areTapsBlocked = shallowRef(false)
let lifting: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores all taps for a moment. Used when something opens or closes over a page, since the second tap of a double tap,
 * or the release of a long press, is not meant for what appears there. Also used when the app itself changes an amount
 * or a quantity beside a button that pays: the user has not read it yet.
 */
export function blockTaps() {
  areTapsBlocked.value = true
  clearTimeout(lifting)
  lifting = isHeld ? undefined : setTimeout(() => (areTapsBlocked.value = false), 350)
}

interface Spot {
  x: number
  y: number
}
let touched: Spot = { x: 0, y: 0 }
/** Whether a finger is still on the screen. */
let isHeld = false
/** Called for every touch on the phone's frame. */
export function trackTouch({ clientX, clientY, currentTarget, pointerType }: PointerEvent) {
  const { left, top } = (currentTarget as Element).getBoundingClientRect()
  touched = { x: clientX - left, y: clientY - top }
  isHeld = pointerType === 'touch'
}
export function trackRelease() {
  isHeld = false
  if (areTapsBlocked.value && !lifting) blockTaps()
}

export const blockedSpot = shallowRef<Spot>()
let waking: ReturnType<typeof setTimeout> | undefined

/**
 * Ignores taps at the last touched spot for a moment. Used when an action changes the page: the opposite action, or the
 * same one for the next row, may now be under the finger.
 */
export function blockTapSpot() {
  blockedSpot.value = touched
  clearTimeout(waking)
  waking = setTimeout(() => (blockedSpot.value = undefined), 500)
}

/** A component that closes by emitting `answer`. */
export type Answering<Props extends { onAnswer?: (value: never) => unknown }> = Component &
  (new (...args: never[]) => { $props: Props })
export type AnswerOf<Props> = Props extends { onAnswer?: (value: infer Answer) => unknown } ? Answer : never

/**
 * Opens the component over a page and resolves to its answer. The layer is part of the page: it is covered by the pages
 * that open above, and closes with its own. Without a page it lies over all of them, like a screen of the phone.
 *
 * `unanswered` is the answer of a user who leaves the layer without one: by a back press, which `mustAnswer` ignores,
 * or because its page closes.
 */
export function openLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  page: Page | undefined,
  component: Answering<Props>,
  props: Omit<Props, 'onAnswer'>,
  unanswered: AnswerOf<Props>,
  { mustAnswer = false } = {},
) {
  return new Promise<AnswerOf<Props>>((done) => {
    if (page?.place === 'leaving') return done(unanswered)
    const siblings: Overlay[] = page?.overlays ?? layers
    const id = ++lastId
    const answer = (value: AnswerOf<Props>) => {
      const at = siblings.findIndex((layer) => isLayer(layer) && layer.id === id)
      if (at >= 0) siblings.splice(at, 1)
      blockTaps()
      done(value)
    }
    const leave = () => answer(unanswered)
    const layer: Layer = {
      id,
      component: markRaw(component),
      props,
      answer,
      leave,
      close: () => mustAnswer || leave(),
    }
    siblings.push(layer)
    blockTaps()
  })
}
