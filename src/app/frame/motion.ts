import { stack, type Motion, type Page } from '@/kit'

/**
 * Pages slide over each other: the upper page leaves to the right while the lower one appears from behind it. `away` is
 * the upper page's progress from 0 to 1. The browser's compositor runs the animation, so busy pages do not slow it
 * down.
 */
const upperAt = (away: number) => ({ translate: `${away * 100}%` })
const lowerAt = (away: number) => ({ translate: `${(away - 1) * 30}%` })

const timing = { duration: 320, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' }

const elementOf = (page: Page | undefined) =>
  page && document.querySelector<HTMLElement>(`[data-page="${page.id}"]`)

const below = (page: Page) => stack[stack.indexOf(page) - 1]

export const canMove = () =>
  'animate' in Element.prototype && !matchMedia('(prefers-reduced-motion: reduce)').matches

/** Makes a covered page visible during an animation. */
const moving = 'data-moving'

async function animate(page: Page | undefined, frames: Keyframe[], fill: FillMode = 'none') {
  const element = elementOf(page)
  if (!element || !canMove()) return
  element.style.translate = ''
  element.toggleAttribute(moving, true)
  await element.animate(frames, { ...timing, fill }).finished
  // The next animation may have started already.
  if (!element.getAnimations().length) element.toggleAttribute(moving, false)
}

const slide = (upper: Page, lower: Page | undefined, from: number, to: number) =>
  Promise.all([
    animate(upper, [upperAt(from), upperAt(to)], to ? 'forwards' : 'none'),
    animate(lower, [lowerAt(from), lowerAt(to)]),
  ])

/** How far a finger has dragged the top page, from 0 to 1. */
let held = 0
// The browsers of iPhones have already moved the whole page by the end of a back swipe.
addEventListener('popstate', ({ hasUAVisualTransition }) => {
  if (!hasUAVisualTransition) return
  held = 1
  // A swipe that only closed a sheet has moved no page, so the next page that closes must slide as usual.
  setTimeout(() => void (held = 0))
})

export const movePages: Motion = async (kind, upper, lower) => {
  if (kind === 'push') await slide(upper, lower, 1, 0)
  else if (kind === 'fade')
    await Promise.all([animate(upper, [{ opacity: 0 }, { opacity: 1 }]), animate(lower, [])])
  else if (kind === 'pop') {
    const from = held
    held = 0
    await slide(upper, lower, from, 1)
  }
}

export function holdPage(page: Page, away: number) {
  held = away
  const [upper, lower] = [elementOf(page), elementOf(below(page))]
  if (upper) upper.style.translate = upperAt(away).translate
  if (!lower) return
  lower.style.translate = lowerAt(away).translate
  lower.toggleAttribute(moving, true)
}

/** Returns a page to its place after a swipe that was too short. */
export function letPageReturn(page: Page) {
  const from = held
  held = 0
  return slide(page, below(page), from, 0)
}
