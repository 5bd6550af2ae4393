/*
 * Draws a gift's emoji as a moving picture and serves it as an SVGA file. A request finds the gift
 * by its file name and `makeAnimation` builds the sprites, each a picture with a function from
 * time to pose. Time runs from 0 to 1 over the whole animation.
 */
import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { emojiFile } from '../pictures'
import { numbersFrom } from '../records/catalogue/chance'
import { sendFile } from '../sendFile'
import { giftNamed, gifts } from './giftList'
import { makeSvga, type Pose, type Sprite } from './makeSvga'

/** The animations of gifts, created on first request. They are 750 wide and 1200 high. */
export const giftAnimations = new Hono()

/**
 * Holds promises and not finished buffers, so requests that arrive during the drawing wait for the
 * same work.
 */
const made = new Map<string, Promise<Buffer>>()

giftAnimations.get('/:name{[\\da-f-]+\\.svga}', async (c) => {
  const gift = gifts.find(({ animation }) => animation.endsWith(`/${c.req.param('name')}`))
  if (!gift) return c.notFound()
  const animation = made.get(gift.id) ?? makeAnimation(gift.sign)
  made.set(gift.id, animation)
  return sendFile(c, new Uint8Array(await animation), 'application/octet-stream')
})

const size = 160

async function picture(sign: string) {
  const { default: sharp } = await import('sharp')
  const png = await sharp(readFileSync(emojiFile(sign)))
    .resize(size, size)
    .png({ palette: true })
    .toBuffer()
  // The picture is drawn once, and every sprite made from it shares the same bytes.
  return (pose: Sprite['pose']): Sprite => ({ png, width: size, height: size, pose })
}

/**
 * Fades in over the first sixth and out over the last: 0.1 gives 0.6, the middle gives 1, and 0.95
 * gives 0.3.
 */
const fade = (time: number) => Math.min(1, 6 * time, 6 - 6 * time)

/** Motions of particular gifts. All others grow in the middle of the screen. */
const moves: Record<string, Sprite['pose']> = {
  // The square of time makes it speed up, from y 1180 to -320, beyond the upper edge.
  [giftNamed('火箭').sign]: (time) => ({
    x: 375 + 14 * Math.sin(time * 60),
    y: 1180 - 1500 * time * time,
    turn: -45,
    scale: 2.4,
  }),
  // Crosses from right to left, from x 950 to -200, both outside the width of 750.
  [giftNamed('拖拉机').sign]: (time) => ({
    x: 950 - 1150 * time,
    y: 860 + 8 * Math.sin(time * 90),
    scale: 2.6,
  }),
}
/**
 * Starts at scale 1.6 and swings around 2.8 with shrinking strokes.
 */
const grow = (time: number): Pose => ({
  x: 375,
  y: 640,
  scale: 2.8 - 1.2 * Math.exp(-9 * time) * Math.cos(time * 26),
  turn: 6 * Math.sin(time * 12),
  alpha: fade(time),
})

/** Animates the gift, with sparks around it and smaller copies that fall like rain. */
async function makeAnimation(sign: string) {
  // Seeding from the sign gives a gift the same animation after every restart.
  const random = numbersFrom(sign.length + sign.charCodeAt(3))
  const [thing, spark] = await Promise.all([picture(sign), picture('2728')])
  const rain = Array.from({ length: 7 }, (): Sprite => {
    // A drop starts at 0.4 at the latest and falls for 0.6, so even the last one lands by time 1.
    const [x, late, turn] = [random(40, 710), random(0, 40) / 100, random(-60, 60)]
    return thing((time) => {
      const own = Math.max(0, Math.min(1, (time - late) / 0.6))
      return {
        x,
        y: -90 + 1350 * own * own,
        turn: turn * own * 4,
        scale: 0.55,
        alpha: own > 0 ? fade(own) : 0,
      }
    })
  })
  // Ten sparks stand 36 degrees apart. Doubling the time and keeping the remainder makes them
  // burst twice.
  const sparks = Array.from({ length: 10 }, (_, index): Sprite => {
    const angle = (index / 10) * 2 * Math.PI
    const far = random(260, 420)
    return spark((time) => {
      const way = 1 - Math.exp(-4 * ((time * 2) % 1))
      return {
        x: 375 + far * way * Math.cos(angle),
        y: 640 + far * way * Math.sin(angle),
        scale: 0.7,
        turn: time * 400,
        alpha: fade((time * 2) % 1),
      }
    })
  })
  return makeSvga(750, 1200, 3, [...rain, ...sparks, thing(moves[sign] ?? grow)])
}
