import type { ObjectDirective } from 'vue'
import { afterPaint } from './afterPaint'

/** Where the focus was in what has been covered. */
const left = new WeakMap<Element, Element | null>()

function bring(element: HTMLElement, toFront: boolean) {
  if (!toFront) left.set(element, document.activeElement)
  afterPaint(() => {
    element.tabIndex = -1
    element.toggleAttribute('inert', !toFront)
    if (!toFront || element.contains(document.activeElement)) return
    const before = left.get(element)
    const target = before instanceof HTMLElement && element.contains(before) ? before : element
    target.focus({ preventScroll: true })
  })
}

/**
 * Only what is in front hears the person, and it has the focus. What it covers rests, and finds its focus again where
 * it was: `<div v-front="inFront === page">`.
 */
export const vFront: ObjectDirective<HTMLElement, boolean> = {
  mounted: (element, { value }) => bring(element, value),
  updated(element, { value, oldValue }) {
    if (value !== oldValue) bring(element, value)
  },
}
