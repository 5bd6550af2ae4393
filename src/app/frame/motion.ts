import { stack, type Motion, type Page } from '@/kit'

const elementOf = (page: Page | undefined) =>
  page && document.querySelector<HTMLElement>(`[data-page="${page.id}"]`)

export const lowerOf = (page: Page) => elementOf(stack[stack.indexOf(page) - 1])

const timing: KeyframeAnimationOptions = { duration: 320, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' }

/** Pages slide over each other as on a phone. The browser's compositor moves them, however busy the page is. */
export const movePages: Motion = async (kind, upper, lower) => {
  const above = elementOf(upper)
  const below = elementOf(lower)
  if (kind === 'none' || !above?.animate || matchMedia('(prefers-reduced-motion: reduce)').matches) return

  // A swipe may have moved the page already.
  const from = above.style.translate || '0px'
  const moves = {
    push: [
      [{ translate: '100%' }, { translate: '0' }],
      [{ translate: '0' }, { translate: '-30%' }],
    ],
    pop: [
      [{ translate: from }, { translate: '100%' }],
      [{ translate: '-30%' }, { translate: '0' }],
    ],
    fade: [[{ opacity: 0 }, { opacity: 1 }], []],
  } satisfies Record<string, [Keyframe[], Keyframe[]]>
  const [upperMove, lowerMove] = moves[kind]
  below?.toggleAttribute('data-moving', true)
  const running = [above.animate(upperMove, { ...timing, fill: kind === 'pop' ? 'forwards' : 'none' })]
  if (below && lowerMove.length) running.push(below.animate(lowerMove, timing))
  await Promise.allSettled(running.map((animation) => animation.finished))
  below?.toggleAttribute('data-moving', false)
}
