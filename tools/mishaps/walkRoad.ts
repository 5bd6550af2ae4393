import type { Browser } from 'playwright-core'
import { closeAdvertisements, followRequests, openScreen } from '../browser'
import { serveApp } from '../serve'
import type { Mishap } from './mishaps'
import { personWith } from './person'
import { labelOf, type Road, type Step } from './road'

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

/** What sensible people do wherever they are. */
const habits: Step[] = [
  { on: '/pages_other/noNetwork', tap: '刷新' },
  { on: '/pages_login', fill: '请输入手机号', with: (_, { phone }) => phone },
  { on: '/pages_login', fill: '请输入密码', with: (_, { password }) => password },
  { on: '/pages_login', tap: '已阅读并同意' },
  { on: '/pages_login', tap: /^登录$/ },
  { tap: /重新上传|重新加载|点击重试|我知道了/ },
]

/** Nobody has more patience. */
const most = { steps: 60, time: 90_000 }

/**
 * Walks a road as a sensible person does, on a fresh phone and a fresh stand-in: he looks at the screen and does the
 * next thing that it offers. A mishap happens to him the first time that he comes to a step.
 */
export async function walkRoad(
  browser: Browser,
  road: Road,
  bad?: { step: Step; mishap: Mishap },
): Promise<Walk> {
  const { url, world, close } = await serveApp()
  const user = world.users.all.find(({ name }) => name === road.as)
  if (!user) throw new Error(`The stand-in knows nobody called ${road.as}`)
  const page = await openScreen(browser, { stored: world.users.storedSignIn(user) })
  page.setDefaultTimeout(5000)
  page.setDefaultNavigationTimeout(60_000)
  await closeAdvertisements(page)
  const settle = followRequests(page)
  const person = personWith(page, world, user)

  const before = road.made(world)
  const made = () => without(road.made(world), before)
  const story: string[] = []
  const failed = (error: unknown) => void story.push(`✗ ${String(error).split('\n')[0]}`)
  page.on('pageerror', failed)

  let through = false
  // He sees it whenever it comes, however soon he is led away from it.
  if (road.end)
    person.sees(road.end).then(
      () => (through = true),
      () => {},
    )

  await page.goto(url + road.start)
  const end = Date.now() + most.time
  let ahead = bad
  let again = !road.end
  for (let idle = 0; !through && story.length < most.steps && Date.now() < end; idle++) {
    await settle(person.isToldToWait)
    const next = await person.next([...habits, ...road.steps]).catch(failed)
    if (next) {
      idle = 0
      story.push(labelOf(next.step))
      const mishap = next.step === ahead?.step ? ahead.mishap : undefined
      if (mishap) ahead = undefined
      await (mishap ? mishap({ page, context: page.context(), world }, next.act) : next.act()).catch(failed)
      if (mishap) story.push(`« ${(await person.read()).slice(-80)} »`)
    } else if (idle > 5) {
      // Who does not know how it has ended goes back to where he began, and sees there that it has been done.
      through = again && made().length > 0
      if (through) break
      again = true
      idle = 0
      story.push('begins anew')
      await page.goto(url + road.start)
    }
  }
  story.push(`« ${await person.read()} »`)
  const walk = { made: made(), through, retyped: [...person.retyped], story }
  await page.context().close()
  await close()
  return walk
}

const textOf = (value: unknown) => JSON.stringify(value)

function without(all: unknown[], known: unknown[]) {
  const rest = known.map(textOf)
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
