import { onMounted, type ShallowRef } from 'vue'
import { pressBack, type Page } from '@/kit'
import { lowerOf } from './motion'

/** A swipe from the left edge takes the page along; let go far enough to the right, it counts as a back press. */
export function useEdgeSwipe(root: Readonly<ShallowRef<HTMLElement | null>>, page: Page) {
  onMounted(() => {
    const element = root.value
    if (!element || page.route.leavesApp) return
    let start: { x: number; at: number } | undefined
    let moved = 0

    const place = (x: number) => {
      moved = Math.max(0, x)
      element.style.translate = moved ? `${moved}px` : ''
      const lower = lowerOf(page)
      if (lower) lower.toggleAttribute('data-moving', moved > 0)
    }
    element.addEventListener(
      'touchstart',
      (event) => {
        const x = event.touches[0]!.clientX
        const fromEdge = x - element.getBoundingClientRect().left < 20
        start = fromEdge ? { x, at: event.timeStamp } : undefined
      },
      { passive: true },
    )
    element.addEventListener(
      'touchmove',
      (event) => {
        if (start) place(event.touches[0]!.clientX - start.x)
      },
      { passive: true },
    )
    element.addEventListener('touchend', (event) => {
      if (!start) return
      const speed = moved / (event.timeStamp - start.at)
      start = undefined
      if ((moved < element.clientWidth / 3 && speed < 0.5) || !pressBack()) place(0)
    })
  })
}
