import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'
import { emitPageEvent, type Page } from '@/kit'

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
      if (near && !atEnd) emitPageEvent(page, 'reachBottom')
      atEnd = near
    }
    seen.addEventListener(
      'scroll',
      () => {
        emitPageEvent(page, 'pageScroll', { scrollTop: seen.scrollTop })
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

    // The window, a turned phone, the keyboard: whatever leaves the page more or less room. It begins with what there is.
    let known = ''
    const resized = new ResizeObserver(() => {
      const size = { width: seen.clientWidth, height: seen.clientHeight }
      const now = `${size.width} × ${size.height}`
      if (known && now !== known && page.place === 'top') emitPageEvent(page, 'resize', size)
      known = now
    })
    resized.observe(seen)
    onBeforeUnmount(() => {
      grown.disconnect()
      resized.disconnect()
    })
  })
}
