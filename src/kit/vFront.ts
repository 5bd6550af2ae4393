import type { ObjectDirective } from 'vue'
import { afterPaint } from './afterPaint'

/** The element that had the focus when its container was covered. */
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
 * Makes everything but the frontmost element inert, and moves the focus to it. A covered element gets its focus back
 * later: `<div v-front="frontmost === page">`.
 */
export const vFront: ObjectDirective<HTMLElement, boolean> = {
  mounted: (element, { value }) => bring(element, value),
  updated(element, { value, oldValue }) {
    if (value !== oldValue) bring(element, value)
  },
}
