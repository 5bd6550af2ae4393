import { onMounted, ref, type ShallowRef } from 'vue'
import { emitPageEvent, wait, type Page } from '@/kit'

/** Maximum distance that the content can be pulled down, and the distance that triggers a refresh, in px. */
const maxDistance = 90
const enough = 56

/** Pulling the content down from the top refreshes the page. The indicator stays until all listeners have finished. */
export function usePullRefresh(
  scroller: Readonly<ShallowRef<HTMLElement | null>>,
  page: Page,
  offered: boolean,
) {
  const pulled = ref(0)
  const held = ref(false)
  const refreshing = ref(false)

  async function refresh() {
    refreshing.value = true
    pulled.value = enough
    await Promise.allSettled([wait(500), ...emitPageEvent(page, 'pullDownRefresh')])
    refreshing.value = false
    pulled.value = 0
  }

  onMounted(() => {
    const element = scroller.value
    if (!offered || !element) return
    let start = { x: 0, y: 0 }

    const moved = (event: TouchEvent) => {
      if (!held.value) return
      const { clientX, clientY } = event.touches[0]!
      const distance = clientY - start.y
      // A horizontal movement scrolls a strip on the page instead.
      const isSideways = !pulled.value && Math.abs(clientX - start.x) > distance
      if (element.scrollTop > 0 || distance < 0 || isSideways) held.value = false
      // Otherwise the browser starts scrolling and sends only a few touch events.
      else if (event.cancelable) event.preventDefault()
      pulled.value = held.value ? Math.min(maxDistance, distance * 0.45) : 0
    }
    const ended = () => {
      if (!held.value) return
      held.value = false
      if (pulled.value >= enough) void refresh()
      else pulled.value = 0
    }
    element.addEventListener(
      'touchstart',
      (event) => {
        held.value = !refreshing.value && isAtTop(event.target, element)
        const { clientX: x, clientY: y } = event.touches[0]!
        start = { x, y }
      },
      { passive: true },
    )
    element.addEventListener('touchmove', moved, { passive: false })
    element.addEventListener('touchend', ended)
    element.addEventListener('touchcancel', ended)
  })

  return { pulled, held, refreshing }
}

/** A scrolled list inside the page handles the movement itself. */
function isAtTop(target: EventTarget | null, scroller: Element) {
  let element = target instanceof Element ? target : scroller
  while (element !== scroller && element.scrollTop <= 0 && element.parentElement)
    element = element.parentElement
  return element.scrollTop <= 0
}
