import { fireEvent } from '@testing-library/vue'
import { onTestFinished, vi } from 'vitest'
import { watch } from 'vue'
import { notice, openPage, topPage } from '@/kit'
import { wordsOf, type Step, type Words } from '../../tools/journeys/journey'
import type { Phone, Target } from '../../tools/journeys/walk'
import { pickInAlbum } from '../album'
import { Connection } from '../connection'
import { openApp } from '../openApp'

/** A phone simulated in this process, which is much faster than a browser. */
export interface TestPhone extends Phone {
  /** Advances the clock. */
  pass: (time: number) => Promise<unknown>
  /** Reloads the app. */
  reload: () => void
  /** Ends the app with its session, and starts it again. */
  restart: () => void
  close: () => Promise<void>
}

/** Handles a request of the app. `send` passes it on to the servers. */
type Intercept = (phone: TestPhone, request: Request, send: () => Promise<Response>) => Promise<Response>

export async function openPhone(as: string, intercept: Intercept): Promise<TestPhone> {
  vi.stubGlobal('RTCPeerConnection', Connection)
  let isReady = false
  const app = await openApp('/pages_other/noNetwork', {
    as,
    intercept: (request, send) => (isReady ? intercept(phone, request, send) : send()),
  })
  const { backend: world, page, pass } = app

  const screen = () => [document.querySelector('.feedback'), page()].filter((part) => part !== null)
  const elementsOnScreen = (words: Words, parts: Element[] = screen()) =>
    parts.flatMap((part) => elementsWith(words, part))
  const cardsWith = (text: string) =>
    screen()
      .flatMap((part) => [...part.querySelectorAll('.page-card')])
      .filter(({ textContent }) => textContent.includes(text))

  const checks: (() => void)[] = []
  let loading = Promise.resolve()
  async function settle(): Promise<void> {
    const before = loading
    await pass(300)
    await app.settle()
    // The user waits while the page is covered.
    for (let waits = 0; notice.kind === 'loading' && waits < 60; waits++) await pass(500)
    if (document.querySelector('input[type=file]')) await pickInAlbum('front.png')
    await loading
    if (before !== loading) return settle()
    for (const check of checks) check()
  }

  const phone: TestPhone = {
    world,
    user: world.users.all.find(({ name }) => name === as)!,
    story: [],
    where: () => topPage()?.address ?? '',
    read: () =>
      plain(
        screen()
          .map(({ textContent }) => textContent)
          .join(' '),
      ),
    shows: (words) => elementsOnScreen(words).length > 0,
    watchFor(words) {
      let isSeen = false
      checks.push(() => (isSeen ||= elementsOnScreen(words).length > 0))
      const checkToast = () => void (isSeen ||= notice.kind === 'toast' && matches(words, notice.text))
      onTestFinished(watch(notice, checkToast))
      return () => isSeen
    },
    async find(step) {
      if (step.framed) return buttonInFrame(page().querySelector('iframe'), step)
      // Users do not tap the tab that is already selected.
      const idle = 'tap' in step ? '[inert], [role=tab][aria-selected=true]' : '[inert]'
      const found = elementsOnScreen(
        wordsOf(step),
        step.beside ? cardsWith(step.beside).slice(0, 1) : undefined,
      )
      const free = found.filter((element) => !element.closest(idle))
      return 'fill' in step ? fieldOf(free) : buttonOf(free)
    },
    open: (address) => openPage(address, 'reLaunch'),
    settle,
    pass,
    reload: () => void (loading = app.reload()),
    restart: () => void (loading = app.restart()),
    async close() {
      await app.close()
      sessionStorage.clear()
    },
  }
  isReady = true
  return phone
}

const plain = (text: string | null) => (text ?? '').replace(/\s+/g, ' ').trim()
const matches = (words: Words, text: string | null) =>
  typeof words === 'string' ? plain(text).includes(words) : words.test(plain(text))

/** The smallest elements whose text matches, and all elements whose label does. */
function elementsWith(words: Words, element: Element): Element[] {
  const isGone =
    (element as HTMLElement).style.display === 'none' || element.matches('.page-overlay-leave-active')
  if (isGone) return []
  const inner = [...element.children].flatMap((child) => elementsWith(words, child))
  const label = element.getAttribute('aria-label') ?? element.getAttribute('placeholder')
  const isMatch = label ? matches(words, label) : !inner.length && matches(words, element.textContent)
  return isMatch ? [element, ...inner] : inner
}

const fields = 'input, textarea'
const tappable = 'button, a, label, [role=radio], [role=menuitemradio], [role=checkbox], [role=tab]'
const chosen = '[aria-checked=true], [aria-selected=true], [aria-pressed=true]'

function fieldOf(found: Element[]): Target | undefined {
  const [field] = found.flatMap((element) =>
    element.matches(fields)
      ? element
      : [...(element.closest('label, .van-field')?.querySelectorAll(fields) ?? [])],
  ) as HTMLInputElement[]
  if (!field || field.disabled || field.readOnly) return undefined
  return {
    ...button(field),
    value: () => field.value,
    async fill(value) {
      await fireEvent.update(field, value)
      await fireEvent.blur(field)
    },
  }
}

function buttonOf(found: Element[]) {
  const element = found.find((each) => each.closest(tappable))
  return element && !element.closest(':disabled') ? button(element) : undefined
}

const button = (element: Element, tap: () => Promise<unknown> = () => fireEvent.click(element)): Target => ({
  isChosen: () => Boolean(element.closest(chosen) ?? element.closest('label')?.querySelector(':checked')),
  value: () => '',
  fill: () => Promise.resolve(),
  async tap(taps = 1) {
    for (let times = 0; times < taps; times++) await tap()
  },
})

/** Frames do not load in this process. Their page is fetched, and its form is submitted by hand. */
async function buttonInFrame(frame: HTMLIFrameElement | null, step: Step) {
  if (!frame) return undefined
  const shown = document.createElement('div')
  shown.innerHTML = await (await fetch(frame.src)).text()
  const [found] = elementsWith(wordsOf(step), shown) as HTMLButtonElement[]
  if (!found) return undefined
  const body = new URLSearchParams({ [found.name]: found.value })
  return button(found, async () => void fetch(frame.src, { method: 'POST', body }).catch(() => {}))
}
