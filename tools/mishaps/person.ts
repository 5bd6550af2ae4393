import type { Locator, Page } from 'playwright-core'
import type { User } from '../../backend/records/users'
import type { World } from '../../backend/records/world'
import { labelOf, wordsOf, type Step, type Words } from './road'

type Act = (taps?: number) => Promise<void>

const tappable = ['button', 'a', 'label', '[role=radio]', '[role=checkbox]', '[role=tab]']

/** Somebody with a phone in his hand, who does what its screen offers. */
export function personWith(page: Page, world: World, user: User) {
  const screen = page.locator('.page--top, .feedback')
  /** What has stood in its field, and what was gone from there later. */
  const typed = new Set<Step>()
  const retyped = new Set<string>()
  /** How often he has tried something on the very same screen. */
  const tries = new Map<string, number>()

  const where = () => page.url().replace(/^https?:\/\/[^/]+/, '')
  const read = async () => (await screen.allInnerTexts()).join(' ').replace(/\s+/g, ' ')
  const reading = (words: Words, place: Locator = screen) =>
    place
      .getByText(words)
      .or(place.getByLabel(words))
      .or(place.getByPlaceholder(words))
      .filter({ visible: true })

  /** What lies below something else may be read, but not touched. */
  function find(step: Step) {
    const place = step.framed
      ? page.frameLocator('iframe').locator('body')
      : step.beside
        ? screen.locator('.page-card', { hasText: step.beside }).first()
        : screen
    const touched = 'fill' in step ? 'input, textarea' : tappable.flatMap((tag) => [tag, `${tag} *`]).join()
    return reading(wordsOf(step), place)
      .and(place.locator(`:is(${touched}):not([inert] *)`))
      .first()
  }

  async function tap(target: Locator, taps = 1) {
    await target.click({ trial: true })
    const { x, y, width, height } = (await target.boundingBox())!
    for (let times = 0; times < taps; times++) await page.touchscreen.tap(x + width / 2, y + height / 2)
  }

  /** Does a step, if there is something to do about it now. */
  async function offer(step: Step): Promise<Act | undefined> {
    if (step.on && !where().startsWith(step.on)) return
    if (step.unless && (await reading(step.unless).first().isVisible())) return
    const target = find(step)
    if (!(await target.isVisible()) || !(await target.isEnabled())) return
    if ('choose' in step && (await target.evaluate(isChosen))) return
    if (!('fill' in step)) return (taps) => tap(target, taps)

    const isNew = typeof step.with === 'function'
    const value = typeof step.with === 'function' ? step.with(world, user) : step.with
    if (!value) return
    if (isSame(await target.inputValue(), value)) return void typed.add(step)
    return async () => {
      if (typed.has(step) && !isNew) retyped.add(labelOf(step))
      await target.fill(value)
    }
  }

  return {
    isToldToWait: () => page.locator('.notice.patient').isVisible(),
    read: async () => `${where()} ${await read()}`,
    /** Comes as soon as this stands on the screen. */
    sees: (words: Words) => reading(words).first().waitFor({ timeout: 0 }),
    /** What had to be typed again. */
    retyped,
    /**
     * The first step that can be done now, or the one that he has tried least on this very screen. What has had no
     * effect three times is no way on.
     */
    async next(steps: Step[]): Promise<{ step: Step; act: Act } | undefined> {
      // Seconds may run down on it.
      const seen = (await read()).replace(/\d/g, '')
      const keyOf = (step: Step) => `${steps.indexOf(step)} ${seen}`
      const offers: { step: Step; act: Act; tried: number }[] = []
      for (const step of steps) {
        const act = await offer(step)
        if (!act) continue
        offers.push({ step, act, tried: tries.get(keyOf(step)) ?? 0 })
        if (!offers.at(-1)!.tried) break
      }
      const [found] = offers.sort((a, b) => a.tried - b.tried)
      if (!found || found.tried > 2) return undefined
      tries.set(keyOf(found.step), found.tried + 1)
      return found
    },
  }
}

const isSame = (now: string, value: string) => now === value || (now !== '' && Number(now) === Number(value))

/** Runs in the browser. */
const isChosen = (element: Element) =>
  element.closest('[aria-checked=true], [aria-selected=true], [aria-pressed=true]') !== null ||
  element.closest('label')?.querySelector('input:checked') != null
