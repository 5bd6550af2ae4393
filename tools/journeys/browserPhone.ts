import type { Browser, Locator } from 'playwright-core'
import { closeAdvertisements, followRequests, openScreen } from '../browser'
import { serveApp } from '../serve'
import type { BrowserFault } from './browserFaults'
import { wordsOf, type Journey, type Step, type Words } from './journey'
import { walk, type Phone } from './walk'

/** Users do not tap the tab that is already selected. */
const chosenTab = '[role=tab][aria-selected=true]'
const tappable = [
  'button',
  'a',
  'label',
  '[role=radio]',
  '[role=menuitemradio]',
  '[role=checkbox]',
  '[role=tab]',
]

/**
 * Walks a journey in a browser, with a fresh phone and a fresh stand-in backend. A fault is injected when its step is
 * reached for the first time.
 */
export async function walkJourney(
  browser: Browser,
  journey: Journey,
  injected?: { step: Step; fault: BrowserFault },
) {
  const { phone, page, close } = await openPhone(browser, journey.as)
  let pending = injected
  const done = await walk(phone, journey, async (step, act) => {
    if (step !== pending?.step) return act()
    const { fault } = pending
    pending = undefined
    await fault({ page, context: page.context(), world: phone.world }, act)
  })
  await close()
  return done
}

async function openPhone(browser: Browser, name: string) {
  const { url, world, close } = await serveApp()
  const user = world.users.all.find((person) => person.name === name)
  if (!user) throw new Error(`There is no stand-in user called ${name}`)
  const page = await openScreen(browser, { stored: world.users.storedSignIn(user) })
  page.setDefaultTimeout(5000)
  page.setDefaultNavigationTimeout(60_000)
  await closeAdvertisements(page)
  const settle = followRequests(page)

  const story: string[] = []
  page.on('pageerror', (error) => void story.push(`✗ ${String(error).split('\n')[0]}`))

  const screen = page.locator('.page--top, .feedback')
  const reading = (words: Words, place: Locator = screen) =>
    place
      .getByText(words)
      .or(place.getByLabel(words))
      .or(place.getByPlaceholder(words))
      .filter({ visible: true })

  /** Elements below another layer can be read but not tapped. */
  function targetOf(step: Step) {
    const place = step.framed
      ? page.frameLocator('iframe').locator('body')
      : step.beside
        ? screen.locator('.page-card', { hasText: step.beside }).first()
        : screen
    const touched = 'fill' in step ? 'input, textarea' : tappable.flatMap((tag) => [tag, `${tag} *`]).join()
    const idle = 'tap' in step ? `[inert] *, ${chosenTab}, ${chosenTab} *` : '[inert] *'
    return reading(wordsOf(step), place)
      .and(place.locator(`:is(${touched}):not(${idle})`))
      .first()
  }

  const phone: Phone = {
    world,
    user,
    story,
    where: () => page.url().replace(/^https?:\/\/[^/]+/, ''),
    read: async () => (await screen.allInnerTexts()).join(' ').replace(/\s+/g, ' '),
    shows: (words) => reading(words).first().isVisible(),
    watchFor(words) {
      let isSeen = false
      reading(words)
        .first()
        .waitFor({ timeout: 0 })
        .then(
          () => (isSeen = true),
          () => {},
        )
      return () => isSeen
    },
    async find(step) {
      const target = targetOf(step)
      if (!(await target.isVisible()) || !(await target.isEnabled())) return undefined
      return {
        isChosen: () => target.evaluate(isChosen),
        value: () => target.inputValue(),
        fill: (value) => target.fill(value),
        async tap(taps = 1) {
          await target.click({ trial: true })
          const { x, y, width, height } = (await target.boundingBox())!
          for (let times = 0; times < taps; times++) await page.touchscreen.tap(x + width / 2, y + height / 2)
        },
      }
    },
    open: (address) => page.goto(url + address),
    settle: () => settle(() => page.locator('.notice.patient').isVisible()),
  }
  return {
    phone,
    page,
    async close() {
      await page.context().close()
      await close()
    },
  }
}

/** Runs in the browser. */
const isChosen = (element: Element) =>
  element.closest('[aria-checked=true], [aria-selected=true], [aria-pressed=true]') !== null ||
  element.closest('label')?.querySelector('input:checked') != null
