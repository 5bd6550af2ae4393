import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'
import { emitPageEvent, type Page } from '@/kit'

type Part = Readonly<ShallowRef<HTMLElement | null>>

/** Notifies the page when it is scrolled or resized, and when less than `distance` px remain below the visible part. */
export function useScrollEvents(page: Page, scroller: Part, content: Part, distance: number) {
  onMounted(() => {
    const seen = scroller.value
    const whole = content.value
    if (!seen || !whole) return

    // The end is reported once, until the content has grown or was scrolled up again.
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

    // Reports every change of the available space: the window, a rotated phone, the keyboard. The observer's first call
    // only reports the initial size.
    let lastSize = ''
    const resized = new ResizeObserver(() => {
      const size = { width: seen.clientWidth, height: seen.clientHeight }
      const now = `${size.width} × ${size.height}`
      if (lastSize && now !== lastSize && page.place === 'top') emitPageEvent(page, 'resize', size)
      lastSize = now
    })
    resized.observe(seen)
    onBeforeUnmount(() => {
      grown.disconnect()
      resized.disconnect()
    })
  })
}
