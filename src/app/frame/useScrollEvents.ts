import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'
import { tell, type Page } from '@/kit'

type Part = Readonly<ShallowRef<HTMLElement | null>>

/** Tells the page when it is scrolled or resized, and when less than `distance` px are left below what is seen. */
export function useScrollEvents(page: Page, scroller: Part, content: Part, distance: number) {
  onMounted(() => {
    const seen = scroller.value
    const whole = content.value
    if (!seen || !whole) return

    // The end counts once, until the content has grown or has been scrolled up again.
    let atEnd = false
    const checkEnd = () => {
      if (page.place !== 'top') return
      const near = seen.scrollHeight - seen.scrollTop - seen.clientHeight < distance
      if (near && !atEnd) tell(page, 'reachBottom')
      atEnd = near
    }
    seen.addEventListener(
      'scroll',
      () => {
        tell(page, 'pageScroll', { scrollTop: seen.scrollTop })
        checkEnd()
      },
      { passive: true },
    )

    let height = 0
    const grown = new ResizeObserver(() => {
      if (whole.clientHeight > height) atEnd = false
      height = whole.clientHeight
      checkEnd()
    })
    grown.observe(whole)

    const resized = () => {
      if (page.place === 'top') tell(page, 'resize', { width: seen.clientWidth, height: seen.clientHeight })
    }
    addEventListener('resize', resized)
    onBeforeUnmount(() => {
      grown.disconnect()
      removeEventListener('resize', resized)
    })
  })
}
