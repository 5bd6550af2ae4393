import { onMounted, ref, type ShallowRef } from 'vue'
import { tell, type Page } from '@/kit'

const far = 56

/** Pulling the content down from its top refreshes the page; the mark stays until every listener has ended. */
export function usePullRefresh(
  scroller: Readonly<ShallowRef<HTMLElement | null>>,
  page: Page,
  offered: boolean,
) {
  const pulled = ref(0)
  const refreshing = ref(false)

  async function refresh() {
    refreshing.value = true
    pulled.value = far
    const shown = new Promise((done) => setTimeout(done, 500))
    await Promise.allSettled([shown, ...tell(page, 'pullDownRefresh')])
    refreshing.value = false
    pulled.value = 0
  }

  onMounted(() => {
    const element = scroller.value
    if (!offered || !element) return
    let start: number | undefined
    element.addEventListener(
      'touchstart',
      (event) => {
        start = element.scrollTop <= 0 && !refreshing.value ? event.touches[0]!.clientY : undefined
      },
      { passive: true },
    )
    element.addEventListener(
      'touchmove',
      (event) => {
        if (start === undefined) return
        const distance = event.touches[0]!.clientY - start
        if (element.scrollTop > 0 || distance < 0) pulled.value = 0
        else pulled.value = Math.min(90, distance * 0.45)
      },
      { passive: true },
    )
    element.addEventListener('touchend', () => {
      if (start === undefined || refreshing.value) return
      start = undefined
      if (pulled.value >= far) void refresh()
      else pulled.value = 0
    })
  })

  return { pulled, refreshing }
}
