import type { User } from '../../backend/records/users'
import type { World } from '../../backend/records/world'
import { labelOf, type Journey, type Step, type Words } from './journey'

/** A field or a button that can be used. */
export interface Target {
  isChosen: () => boolean | Promise<boolean>
  value: () => string | Promise<string>
  fill: (value: string) => Promise<unknown>
  tap: (taps?: number) => Promise<unknown>
}

/** A phone that runs the app, in a browser or in the process of a test. */
export interface Phone {
  world: World
  /** The user who is signed in. */
  user: User
  /** Returns the address of the top page. */
  where: () => string
  /** Returns the text on the screen. */
  read: () => string | Promise<string>
  shows: (words: Words) => boolean | Promise<boolean>
  /** Returns a function that tells whether this text has been on the screen since then, however briefly. */
  watchFor: (words: Words) => () => boolean
  /** Returns the element for a step, if it can be used now. */
  find: (step: Step) => Target | undefined | Promise<Target | undefined>
  open: (address: string) => Promise<unknown>
  /** Waits until all requests have finished. */
  settle: () => Promise<unknown>
  /** Log of the steps and errors. */
  story: string[]
}

/** The result of a walk. */
export interface Walk {
  /** Records created during the walk. */
  made: unknown[]
  /** Whether the walk has reached the journey's end. */
  isFinished: boolean
  /** Fields that lost their input and had to be filled in again. */
  retyped: string[]
  /** Log of the steps and errors, and the final screen. */
  story: string[]
}

export type Act = (taps?: number) => Promise<unknown>

/** Steps that apply to every journey. */
const habits: Step[] = [
  { on: '/pages_other/noNetwork', tap: '刷新' },
  // Closes the advertisement, which would cover all following steps.
  { on: '/pages/home', tap: /^关闭$/ },
  { on: '/pages_login', fill: '请输入手机号', with: (_, { phone }) => phone },
  { on: '/pages_login', fill: '请输入密码', with: (_, { password }) => password },
  { on: '/pages_login', tap: '已阅读并同意' },
  { on: '/pages_login', tap: /^登录$/ },
  { tap: /重新上传|重新加载|点击重试|我知道了|不用了|仍要提交/ },
]

/** Reports that an earlier attempt has succeeded, although its response was lost. */
const earlierSuccess = /^(上次的提交已成功|上一笔已支付)$/

/** Limits after which the user gives up. */
const limits = { steps: 60, time: 300_000 }

/**
 * Walks a journey like a sensible user: reads the screen and takes the next step that it offers. `around` performs each
 * step, so that faults can be injected.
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
  const hasEndedEarlier = phone.watchFor(earlierSuccess)

  await phone.open(journey.start)
  const last = performance.now() + limits.time
  let again = !journey.end
  let isFinished = false
  for (let idle = 0; story.length < limits.steps && performance.now() < last; idle++) {
    await phone.settle()
    isFinished ||= hasEnded() || hasEndedEarlier()
    if (isFinished) break
    const next = await person.next([...habits, ...journey.steps]).catch(failed)
    if (next) {
      idle = 0
      story.push(labelOf(next.step))
      await around(next.step, next.act).catch(failed)
    } else if (idle > 5) {
      // Without a confirmation, start again once: the user must then see that the task has been done.
      isFinished = again && made().length > 0
      if (again) break
      again = true
      idle = 0
      story.push(await now(), 'starts again')
      await phone.open(journey.start)
    }
  }
  story.push(await now())
  return { made: made(), isFinished, retyped: person.retyped(), story }
}

function personWith(phone: Phone) {
  /** Steps whose field held the right value, and those whose value was lost later. */
  const typed = new Set<Step>()
  const retyped = new Set<string>()
  /** Number of attempts for each step on the same screen. */
  const tries = new Map<string, number>()

  /** Returns the action of a step, if there is anything to do now. */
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
    /** Labels of the fields that had to be filled in again. */
    retyped: () => [...retyped],
    /**
     * Returns the first possible step, or the one with the fewest attempts on this screen. Steps that had no effect
     * three times are skipped.
     */
    async next(steps: Step[]): Promise<{ step: Step; act: Act } | undefined> {
      // Without digits, since countdowns change.
      const seen = `${phone.where()} ${await phone.read()}`.replace(/\d/g, '')
      const keyOf = (step: Step) => `${steps.indexOf(step)} ${seen}`
      const offers: { step: Step; act: Act; tried: number }[] = []
      for (const step of steps) {
        const act = await offer(step)
        if (!act) continue
        const tried = tries.get(keyOf(step)) ?? 0
        // Correct wrong fields before another tap.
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

function without(all: unknown[], existing: string[]) {
  const rest = [...existing]
  return all.filter((each) => {
    const place = rest.indexOf(textOf(each))
    if (place >= 0) rest.splice(place, 1)
    return place < 0
  })
}

export const fine = '✓'

/** Compares a walk with one without faults. */
export function judge({ made, isFinished, retyped }: Walk, usual: Walk) {
  if (made.length > usual.made.length) return `done ${made.length / usual.made.length} times`
  if (made.length < usual.made.length) return isFinished ? 'lost' : 'stuck'
  if (textOf(made) !== textOf(usual.made)) return 'done otherwise'
  if (!isFinished) return 'stuck'
  return retyped.length ? `${fine} typed again: ${retyped.join(', ')}` : fine
}
