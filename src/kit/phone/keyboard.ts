import { reactive } from 'vue'
import { isInputBlocked } from '../feedback/feedback'
import { closeOverlay } from '../pages/stack'
import { osName } from './os'

/** The phone's keyboard. It counts as open while a text field has the focus, also with a hardware keyboard. */
export const keyboard = reactive({
  open: false,
  /** Height of the page that it covers, in px; 0 when the page has shrunk instead. */
  height: 0,
  /** How much the page has shrunk for it, in px. */
  shrunk: 0,
  /** Last known height of the keyboard, in px. */
  usual: 280,
})

/**
 * Whether a key or a change of the text belongs to a word that is still being composed, as with pinyin. Safari reports
 * the key that ends a composition only afterwards, with the code 229.
 */
export function isComposing(event: Event) {
  const { isComposing, keyCode } = event as KeyboardEvent
  return isComposing || keyCode === 229
}

/** Smaller changes of the height are caused by the browser's own bars. */
const lowest = 120

const takesText = (element: EventTarget | null) =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement &&
    !element.readOnly &&
    !['checkbox', 'radio', 'file', 'range'].includes(element.type)) ||
  (element instanceof HTMLElement && element.isContentEditable)

/** Elements that browsers do not treat as buttons, and read-only fields that open a picker. */
const isActingButton = (element: EventTarget | null): element is HTMLElement =>
  element instanceof HTMLElement &&
  element.matches(
    ':is([role=button], [role=switch], [role=tab], [role=menuitemradio]):not(button, a), input[readonly]',
  )

export function followKeyboard() {
  let whole = { width: innerWidth, height: innerHeight }
  const measure = () => {
    const view = window.visualViewport
    keyboard.height =
      keyboard.open && view
        ? Math.max(0, Math.round(innerHeight - view.height * view.scale - view.offsetTop))
        : 0
    if (innerWidth !== whole.width || innerHeight > whole.height)
      whole = { width: innerWidth, height: innerHeight }
    keyboard.shrunk = whole.height - innerHeight
    const stands = keyboard.shrunk + keyboard.height
    if (stands > lowest) keyboard.usual = stands
  }
  /** Browsers scroll a focused field into view before the keyboard opens, so it has to be done again. */
  const showField = () => {
    measure()
    if (keyboard.open) document.activeElement?.scrollIntoView({ block: 'nearest' })
  }
  const focused = ({ target }: FocusEvent) => {
    keyboard.open = takesText(target)
    measure()
  }
  const left = ({ relatedTarget }: FocusEvent) => {
    keyboard.open = takesText(relatedTarget)
    measure()
  }
  const pressed = (event: KeyboardEvent) => {
    if (isComposing(event)) return
    const taps = event.key === 'Enter' || (event.key === ' ' && !takesText(event.target))
    if (taps && isInputBlocked.value) event.preventDefault()
    else if (event.key === 'Escape') closeOverlay()
    else if (taps && isActingButton(event.target)) {
      event.preventDefault()
      event.target.click()
    }
  }
  document.addEventListener('keydown', pressed)
  document.addEventListener('focusin', focused)
  document.addEventListener('focusout', left)
  window.visualViewport?.addEventListener('resize', measure)
  window.addEventListener('resize', showField)
  return () => {
    document.removeEventListener('keydown', pressed)
    document.removeEventListener('focusin', focused)
    document.removeEventListener('focusout', left)
    window.visualViewport?.removeEventListener('resize', measure)
    window.removeEventListener('resize', showField)
    keyboard.open = false
    keyboard.height = 0
  }
}

/** iPhones zoom into a text field with small text, and stay there. Users can still zoom by hand. */
export function preventFieldZoom() {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (viewport && osName() === 'ios') viewport.content += ', maximum-scale=1'
}

export function hideKeyboard() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}
