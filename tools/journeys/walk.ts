import type { User } from '../../backend/records/users'
import type { World } from '../../backend/records/world'
import { labelOf, type Journey, type Step, type Words } from './journey'

/** A field or a button that somebody can touch. */
export interface Target {
  isChosen: () => boolean | Promise<boolean>
  value: () => string | Promise<string>
  fill: (value: string) => Promise<unknown>
  tap: (taps?: number) => Promise<unknown>
}

/** A phone on which the app runs: in a browser, or in the process of a test. */
export interface Phone {
  world: World
  /** Whose phone it is. */
  user: User
  /** The address of the page on top. */
  where: () => string
  /** All that stands on the screen. */
  read: () => string | Promise<string>
  shows: (words: Words) => boolean | Promise<boolean>
  /** From now on tells whether this has stood there, however short. */
  watchFor: (words: Words) => () => boolean
  /** What a step touches, where that can be touched now. */
  find: (step: Step) => Target | undefined | Promise<Target | undefined>
  open: (address: string) => Promise<unknown>
  /** Waits until nothing more is on its way. */
  settle: () => Promise<unknown>
  /** What has been done with it, and what went wrong on it. */
  story: string[]
}

/** What became of a walk. */
export interface Walk {
  /** What has been done on it. */
  made: unknown[]
  /** Whether he has seen the end. */
  through: boolean
  /** What had to be typed again. */
  retyped: string[]
  /** What he has done, and what he has read at last. */
  story: string[]
}

export type Act = (taps?: number) => Promise<unknown>

/** What sensible people do wherever they are. */
const habits: Step[] = [
  { on: '/pages_other/noNetwork', tap: '刷新' },
  // An advertisement stands over the home tab, and would over all that follows.
  { on: '/pages/home', tap: /^关闭$/ },
  { on: '/pages_login', fill: '请输入手机号', with: (_, { phone }) => phone },
  { on: '/pages_login', fill: '请输入密码', with: (_, { password }) => password },
  { on: '/pages_login', tap: '已阅读并同意' },
  { on: '/pages_login', tap: /^登录$/ },
  { tap: /重新上传|重新加载|点击重试|我知道了/ },
]

/** Nobody has more patience. */
const most = { steps: 60, time: 300_000 }

/**
 * Walks a journey as a sensible person does: he looks at the screen and does the next thing that it offers. `around` does
 * each of his steps, so that something can go wrong meanwhile.
 */
export async function walk(
  phone: Phone,
  journey: Journey,
  around: (step: Step, act: Act) => Promise<unknown> = (_, act) => act(),
): Promise<Walk> {
  const { world, story } = phone
  const person = personWith(phone)
  const before = journey.made(world).map(textOf)
  const made = () => without(journey.made(world), before)
  const now = async () => `« ${phone.where()} ${(await phone.read()).slice(-200)} »`
  const failed = (error: unknown) => void story.push(`✗ ${String(error).split('\n')[0]}`)
  const hasEnded = journey.end ? phone.watchFor(journey.end) : () => false

  await phone.open(journey.start)
  const last = performance.now() + most.time
  let again = !journey.end
  let through = false
  for (let idle = 0; story.length < most.steps && performance.now() < last; idle++) {
    await phone.settle()
    through ||= hasEnded()
    if (through) break
    const next = await person.next([...habits, ...journey.steps]).catch(failed)
    if (next) {
      idle = 0
      story.push(labelOf(next.step))
      await around(next.step, next.act).catch(failed)
    } else if (idle > 5) {
      // Who does not know how it has ended goes back to where he began, and sees there that it has been done.
      through = again && made().length > 0
      if (again) break
      again = true
      idle = 0
      story.push(await now(), 'begins anew')
      await phone.open(journey.start)
    }
  }
  story.push(await now())
  return { made: made(), through, retyped: person.retyped(), story }
}

function personWith(phone: Phone) {
  /** What has stood in its field, and what was gone from there later. */
  const typed = new Set<Step>()
  const retyped = new Set<string>()
  /** How often he has tried something on the very same screen. */
  const tries = new Map<string, number>()

  /** Does a step, if there is something to do about it now. */
  async function offer(step: Step): Promise<Act | undefined> {
    if (step.on && !phone.where().startsWith(step.on)) return
    if (step.unless && (await phone.shows(step.unless))) return
    const target = await phone.find(step)
    if (!target || ('choose' in step && (await target.isChosen()))) return
    if (!('fill' in step)) return target.tap

    const isNew = typeof step.with === 'function'
    const value = typeof step.with === 'function' ? step.with(phone.world, phone.user) : step.with
    if (!value) return
    if (isSame(await target.value(), value)) return void typed.add(step)
    return async () => {
      if (typed.has(step) && !isNew) retyped.add(labelOf(step))
      await target.fill(value)
    }
  }

  return {
    /** What had to be typed again. */
    retyped: () => [...retyped],
    /**
     * The first step that can be done now, or the one that he has tried least on this very screen. What has had no
     * effect three times is no way on.
     */
    async next(steps: Step[]): Promise<{ step: Step; act: Act } | undefined> {
      // Seconds may run down on it.
      const seen = `${phone.where()} ${await phone.read()}`.replace(/\d/g, '')
      const keyOf = (step: Step) => `${steps.indexOf(step)} ${seen}`
      const offers: { step: Step; act: Act; tried: number }[] = []
      for (const step of steps) {
        const act = await offer(step)
        if (!act) continue
        const tried = tries.get(keyOf(step)) ?? 0
        // What stands wrong in a field comes before another tap.
        offers.push({ step, act, tried: 'fill' in step && tried < 3 ? 0 : tried })
        if (!offers.at(-1)!.tried) break
      }
      const [found] = offers.sort((a, b) => a.tried - b.tried)
      if (!found || found.tried > 2) return undefined
      tries.set(keyOf(found.step), (tries.get(keyOf(found.step)) ?? 0) + 1)
      return found
    },
  }
}

const isSame = (now: string, value: string) => now === value || (now !== '' && Number(now) === Number(value))

const textOf = (value: unknown) => JSON.stringify(value)

function without(all: unknown[], known: string[]) {
  const rest = [...known]
  return all.filter((each) => {
    const place = rest.indexOf(textOf(each))
    if (place >= 0) rest.splice(place, 1)
    return place < 0
  })
}

export const fine = '✓'

/** Compares a walk with one on which nothing went wrong. */
export function judge({ made, through, retyped }: Walk, usual: Walk) {
  if (made.length > usual.made.length) return `done ${made.length / usual.made.length} times`
  if (made.length < usual.made.length) return through ? 'lost' : 'stuck'
  if (textOf(made) !== textOf(usual.made)) return 'done otherwise'
  if (!through) return 'stuck'
  return retyped.length ? `${fine} typed again: ${retyped.join(', ')}` : fine
}
