import { flipSwitch } from '../../backend/switches/page'
import { roomsOf } from '../../backend/live/roomsOf'
import { openSlowPhone, weighMemory, type Measurement } from '../slowPhone'

/** Time with chat before the first measurement of memory, and between the first and the second. */
const [first, second] = [20_000, 40_000]

/** Watches a live room with a thousand viewers: 50 comments, 20 likes and 5 gifts per second. */
export const measurement: Measurement = {
  runs: 1,
  async run(browser, url, world) {
    const shopper = world.users.byId('1001')!
    const { page, close } = await openSlowPhone(browser, {}, world.users.storedSignIn(shopper))
    const { no } = roomsOf(world).all.find(({ status, video }) => status === 1 && video)!
    await page.goto(`${url}/pages_live_app/live_room?no=${no}`)
    await page.locator('.talk-list li').first().waitFor()
    flipSwitch(world, '直播间人气高峰（每秒50条评论）')
    await page.waitForTimeout(first)
    const before = await weighMemory(page)
    await page.evaluate(followFrames)
    await page.waitForTimeout(second)
    const frames = (await page.evaluate('frames')) as number[]
    const after = await weighMemory(page)

    // New comments must not move the list while the user reads earlier ones.
    await page.locator('.talk-list ul').evaluate((list) => {
      list.dispatchEvent(new Event('touchstart'))
      list.scrollTop = 60
    })
    await page.waitForTimeout(1000)
    const read = () => page.locator('.talk-list ul').evaluate((list) => list.scrollTop)
    const place = await read()
    await page.waitForTimeout(5000)
    const moved = Math.abs((await read()) - place)
    flipSwitch(world, '直播间人气高峰（每秒50条评论）')
    await close()
    return [
      ['Longest frame in a busy live room', Math.max(0, ...frames), 100, 'ms'],
      ['Frames above 100 ms within 40 s', frames.filter((time) => time > 100).length, 1, ''],
      ['Memory added by its chat in 40 s', after - before, 1, 'MB'],
      ['Movement of the chat while the user reads', moved, 1, 'px'],
    ]
  },
}

/** Records frames longer than 50 ms. It runs in the page, so it cannot use functions from outside. */
function followFrames() {
  const frames: number[] = []
  Object.assign(window, { frames })
  new PerformanceObserver((late) =>
    frames.push(...late.getEntries().map(({ duration }) => duration)),
  ).observe({ type: 'long-animation-frame' })
}
