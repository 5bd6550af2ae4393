/*
 * Fills the world with clips, then measures in two phases. A slow phone times the opening of the
 * feed and five swipes, and counts how much of a large clip arrives before it is watched. A fresh
 * screen then steps through the same feed and compares memory early and late. The clips must be
 * added before a page opens, and the byte counter must listen before the first navigation.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { clipsOf } from '../../backend/clips/clipsOf'
import type { World } from '../../backend/records/world'
import { videoFile } from '../../backend/videos'
import { openScreen } from '../browser'
import { openSlowPhone, weighMemory, type Measurement } from '../slowPhone'

const rooms = '/pages_live_app/live_list'
const feed = '/pages_live_app/video/newversionvideo/index'
const inView = '.video-feed li:not([inert])'

/** Opens the tab of clips, swipes to the next ones, and scrolls through hundreds of them. */
export const measurement: Measurement = {
  runs: 3,
  async run(browser, url, world) {
    const stored = world.users.storedSignIn(world.users.byId('1001')!)
    const large = addClips(world)

    const phone = await openSlowPhone(browser, { video: `${inView} :is(img, video)` }, stored)
    const { page } = phone
    const downloaded = await countBytes(page, large.address)
    await page.goto(url + rooms)
    await page.waitForLoadState('networkidle')
    const tap = await phone.tap(`a[href="${feed}"]`)
    const video = await phone.seen('video')
    await page.waitForTimeout(4000)
    // Read before the first swipe, so that bytes loaded by watching don't count. 3,000,000 of
    // about 12,000,000 bytes would give 25 %.
    const unwatched = downloaded()
    const moves = []
    for (let step = 0; step < 5; step++) moves.push(await timeOfNext(page))
    await phone.close()

    const quick = await openScreen(browser, { stored })
    await quick.goto(url + feed)
    // The second pass goes on where the first one stopped, at 20 + 280 = 300 swipes. The first 20
    // keep the cost of starting up out of the difference.
    const after20 = await pass(quick, 20)
    const after300 = await pass(quick, 280)
    await quick.context().close()
    return [
      ['From a tap to the picture of the first short video', video - tap.at, 1000, 'ms'],
      ['From one video to the next one playing', moves.toSorted((a, b) => a - b)[2]!, 150, 'ms'],
      ['Part of an unwatched large video downloaded', (100 * unwatched) / large.bytes, 50, '%'],
      ['Memory added between the 20th and the 300th video', after300 - after20, 1, 'MB'],
    ]
  },
}

/** Adds enough clips for a long evening. The second one is as large as 30 seconds filmed on a phone. */
function addClips(world: World) {
  // Numbering starts at the current length, so a world that already holds 310 clips gets no more.
  // The 300 swipes need at least 301.
  const { all, publish, accept } = clipsOf(world)
  const author = world.liveAccounts.all[0]!
  const words = { text: '慢慢看', cover: '', seconds: 6, bytes: 12_000_000 }
  for (let number = all.length; number < 310; number++)
    accept(publish(author, { ...words, address: videoFile('tea', number) }))

  const video = readFileSync('backend/videos/tea.mp4')
  // Enlarges the video with an empty `free` box between its two halves.
  const half = video.indexOf('moof', video.indexOf('moof') + 4) - 4
  // A box starts with its length in four bytes, header included, followed by its type. Hence the
  // cut four bytes before the second `moof`: with that word at byte 5000, the box starts at 4996.
  const free = Buffer.alloc(words.bytes)
  free.writeUInt32BE(free.length)
  free.write('free', 4)
  const file = new File([video.subarray(0, half), free, video.subarray(half)], 'large.mp4', {
    type: 'video/mp4',
  })
  world.uploads.set('large.mp4', file)
  const address = '/files/uploads/large.mp4'
  all[1]!.address = address
  return { address, bytes: file.size }
}

/**
 * Data events name only a request id, so the ids are matched to the path when requests start.
 * Several requests for the same file add up.
 */
async function countBytes(page: Page, address: string) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Network.enable')
  const requestIds = new Set<string>()
  let bytes = 0
  tools.on('Network.requestWillBeSent', ({ requestId, request }) => {
    if (new URL(request.url).pathname === address) requestIds.add(requestId)
  })
  tools.on('Network.dataReceived', ({ requestId, dataLength }) => {
    if (requestIds.has(requestId)) bytes += dataLength
  })
  return () => bytes
}

/** Returns the time from the moment the next video is in view until it plays, in ms. */
const timeOfNext = (page: Page) =>
  page.evaluate(async (inView) => {
    const box = document.querySelector('.video-feed')!
    const video = document.querySelector(inView)!.nextElementSibling!.querySelector('video')!
    // From a position of 1600 with a height of 800, the next video is in view at 2000. The first
    // scroll event past that settles the promise, and later ones change nothing.
    const halfway = box.scrollTop + box.clientHeight / 2
    const switched = new Promise<number>((done) =>
      box.addEventListener('scroll', ({ timeStamp }) => box.scrollTop >= halfway && done(timeStamp)),
    )
    box.scrollBy({ top: box.clientHeight, behavior: 'smooth' })
    // Stays 0 for a frame at media time 0, which may be just the still first picture, so the loop
    // waits for a later frame.
    let moves = 0
    while (!moves)
      moves = await new Promise<number>((done) =>
        video.requestVideoFrameCallback((now, { mediaTime }) => done(mediaTime > 0 ? now : 0)),
      )
    const time = moves - (await switched)
    await new Promise((done) => setTimeout(done, 2000))
    return time
  }, inView)

async function pass(page: Page, count: number) {
  await page.locator(`${inView} video`).waitFor()
  for (let step = 0; step < count; step++) {
    await page.evaluate(() => {
      const box = document.querySelector('.video-feed')!
      box.scrollBy({ top: box.clientHeight, behavior: 'instant' })
    })
    await page.waitForTimeout(130)
  }
  return weighMemory(page)
}
