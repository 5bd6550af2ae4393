import { markRaw, shallowReactive, shallowRef, type Component } from 'vue'

/** What lies over a page, or over all of them. */
export interface Overlay {
  /** The person wants it gone: a back press, Escape. Some stay until they have been answered. */
  close: () => void
}

/** Lies over all pages until it has been answered: a question, a picture, a screen of the phone. */
export interface Layer extends Overlay {
  id: number
  component: Component
  props: object
  answer: (value: never) => void
}

/** In the order of their coming. */
export const layers = shallowReactive<Layer[]>([])
let lastId = 0
let run = 0

/** Takes them all off the screen, and those that are still on their way: whoever waits for an answer is gone. */
export function clearLayers() {
  run++
  layers.splice(0)
  areTapsBlocked.value = false
}

/** Closes them as a back press does, one by one: a page has to be seen now. */
export const dismissLayers = () => [...layers].reverse().forEach((layer) => layer.close())

export const areTapsBlocked = shallowRef(false)
let lifting: ReturnType<typeof setTimeout> | undefined

/**
 * For a moment taps reach nothing. For what opens and closes over a page: the second tap of a double tap was not
 * meant for what stands there now, nor is the lifting of a finger that has held something until this opened.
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
/** Whether a finger still rests there. */
let isHeld = false
/** Of every finger that touches the phone's frame. */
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
 * For a moment taps reach nothing where the last one was. For what changes a page: there may now stand the opposite of
 * what was tapped, or the same for the next row.
 */
export function blockTapSpot() {
  blockedSpot.value = touched
  clearTimeout(waking)
  waking = setTimeout(() => (blockedSpot.value = undefined), 500)
}

/** A component that ends with the event `answer`. */
type Answering<Props extends { onAnswer?: (value: never) => unknown }> = Component &
  (new (...args: never[]) => { $props: Props })
type AnswerOf<Props> = Props extends { onAnswer?: (value: infer Answer) => unknown } ? Answer : never

/** Shows the component, and gives its answer. A back press answers with `onBack`; without it, the layer stays. */
export function openLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  component: Answering<Props>,
  props: Omit<Props, 'onAnswer'>,
  ...onBack: [answer?: AnswerOf<Props>]
) {
  return new Promise<AnswerOf<Props>>((done) => {
    const id = ++lastId
    const answer = (value: AnswerOf<Props>) => {
      const at = layers.findIndex((layer) => layer.id === id)
      if (at >= 0) layers.splice(at, 1)
      blockTaps()
      done(value)
    }
    const close = () => onBack.length && answer(onBack[0] as AnswerOf<Props>)
    layers.push({ id, component: markRaw(component), props, answer, close })
    blockTaps()
  })
}

/** The same for a component that is not there yet. */
export async function openLazyLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  load: () => Promise<{ default: Answering<Props> }>,
  props: Omit<Props, 'onAnswer'>,
  ...onBack: [answer?: AnswerOf<Props>]
) {
  const asked = run
  const { default: component } = await load()
  return asked === run ? openLayer(component, props, ...onBack) : new Promise<never>(() => {})
}
