import '@vant/touch-emulator'

/**
 * At a desk there is a mouse in place of fingers. What listens for fingers hears it too, thanks to the package above;
 * and it drags the strips that a finger pushes: pictures, tabs.
 */
addEventListener('mousedown', ({ target, clientX: start, button }) => {
  const strip = stripAround(target)
  if (!strip || button !== 0) return
  const from = strip.scrollLeft
  let isDragged = false

  const release = new AbortController()
  const { signal } = release
  const keep = (event: Event) => event.preventDefault()
  addEventListener('selectstart', keep, { signal })
  addEventListener('dragstart', keep, { signal })
  const drag = ({ clientX }: MouseEvent) => {
    isDragged ||= Math.abs(clientX - start) > 5
    if (!isDragged) return
    strip.style.scrollSnapType = 'none'
    strip.scrollLeft = from + start - clientX
  }
  const drop = ({ clientX }: MouseEvent) => {
    release.abort()
    if (!isDragged) return
    comeToRest(strip, Math.sign(start - clientX))
    // It was no tap.
    const swallow = (event: Event) => event.stopPropagation()
    addEventListener('click', swallow, { capture: true, once: true })
    setTimeout(() => removeEventListener('click', swallow, { capture: true }))
  }
  addEventListener('mousemove', drag, { signal })
  addEventListener('mouseup', drop, { signal })
})

function stripAround(target: EventTarget | null) {
  let element = target instanceof Element ? target.closest<HTMLElement>('#app *') : null
  while (element && !isStrip(element)) element = element.parentElement
  return element
}

const isStrip = (element: HTMLElement) =>
  element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)

/** A strip of pictures goes on to the next one, as it does under a finger. */
function comeToRest(strip: HTMLElement, direction: number) {
  strip.style.scrollSnapType = ''
  if (getComputedStyle(strip).scrollSnapType === 'none') return
  strip.style.scrollSnapType = 'none'
  const slide = Math.round(strip.scrollLeft / strip.clientWidth + direction * 0.35)
  strip.scrollTo({ left: slide * strip.clientWidth, behavior: 'smooth' })
  setTimeout(() => (strip.style.scrollSnapType = ''), 500)
}
