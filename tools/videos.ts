/**
 * Records the videos for the stand-in's shops and feeds, in a loop of six seconds: floating objects, or dishes with a
 * moving camera. Each video has a cover picture of the same name. Run it after a change here, with `npx tsx
 * tools/videos.ts` and the names of changed videos. The results are committed.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { openBrowser } from './browser.ts'

type Scene = { ground: [string, string]; things: string[] } | { dishes: string[] }

const videos: Record<string, Scene> = {
  orchard: { dishes: ['apples', 'greenapples'] },
  field: { dishes: ['paddy', 'whiterice'] },
  harbour: { dishes: ['prawns', 'vinegarfish', 'clams'] },
  tea: { dishes: ['greentea', 'tealeaves'] },
  home: { ground: ['#f3ecff', '#c8aff5'], things: ['1f6cb-fe0f', '1fab4', '1f56f-fe0f', '2615'] },
  kitchen: { dishes: ['choppedfish', 'tomatoeggs', 'chilichicken'] },
  pasture: { ground: ['#edf8e1', '#b5dd84'], things: ['1f411', '1f404', '1f95b', '1f33f'] },
  forest: { ground: ['#e3f5ee', '#8ccdb3'], things: ['1f344', '1f332', '1f33f', '1f43f-fe0f'] },
  garden: { ground: ['#fff8d6', '#ffdc73'], things: ['1f33b', '1f41d', '1f36f', '1f337'] },
  craft: { ground: ['#f6efe8', '#d9bfa3'], things: ['1f9f6', '1fad6', '1f3fa', '1f9f5'] },
  winter: { ground: ['#eaf6ff', '#a9d4f2'], things: ['26c4', '1f9ca', '1f360', '1f9e3'] },
  play: { ground: ['#fdeef5', '#f7b0d0'], things: ['1f9f8', '1f431', '26bd', '1f388'] },
  noodles: { dishes: ['beefnoodles', 'dandan', 'ramen'] },
  stew: { dishes: ['dongpo', 'charsiu', 'claypot'] },
  dimsum: { dishes: ['hargow', 'dumplings', 'baozi'] },
  street: { dishes: ['skewers', 'hotpot', 'boiledfish'] },
  seafood: { dishes: ['prawns', 'clams', 'squid'] },
  sweet: { dishes: ['cake', 'mangopomelo', 'latte'] },
  rice: { dishes: ['friedrice', 'kungpao', 'mapo'] },
  places: { dishes: ['lantern', 'window', 'evening'] },
}

const picture = (file: string) => `data:image/webp;base64,${readFileSync(file).toString('base64')}`
const thing = (code: string) => picture(`node_modules/@lobehub/fluent-emoji-3d/assets/${code}.webp`)
const dish = (name: string) => picture(`backend/dishes/${name}.webp`)

const browser = await openBrowser()
const page = await browser.newPage()
// tsx wraps named functions in this.
await page.evaluate('globalThis.__name = (named) => named')
const wanted = process.argv.slice(2)
for (const [name, scene] of Object.entries(videos)) {
  if (wanted.length && !wanted.includes(name)) continue
  const { video, frame } = await page.evaluate(
    record,
    'dishes' in scene
      ? { pictures: scene.dishes.map(dish) }
      : { pictures: scene.things.map(thing), ground: scene.ground },
  )
  writeFileSync(`backend/videos/${name}.mp4`, Buffer.from(video, 'base64'))
  writeFileSync(`backend/videos/${name}.jpg`, Buffer.from(frame, 'base64'))
  console.log(`backend/videos/${name}.mp4`)
}
await browser.close()

/** Runs in the browser. */
async function record({ ground, pictures }: { ground?: [string, string]; pictures: string[] }) {
  const [width, height, seconds] = [432, 768, 6]
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const paper = canvas.getContext('2d')
  if (!paper) throw new Error('This browser cannot draw')
  const images = await Promise.all(
    pictures.map(async (src) => {
      const image = Object.assign(new Image(), { src })
      await image.decode()
      return image
    }),
  )
  const shade = paper.createLinearGradient(0, 0, width, height)
  ground?.forEach((colour, place) => shade.addColorStop(place, colour))

  /** Zooms in on each dish and fades to the next. */
  const pass = (part: number) => {
    const shown = images.map((image, index) => {
      const time = (((part - index / images.length + 1) % 1) * images.length) / 1.25
      return { image, time, way: (time - 0.5) * (index % 2 ? -0.24 : 0.24) }
    })
    for (const { image, time, way } of shown.sort((one, other) => other.time - one.time)) {
      if (time > 1) continue
      const size = (height / image.height) * (1.02 + time * 0.14)
      const [wide, high] = [image.width * size, image.height * size]
      paper.globalAlpha = Math.min(1, time / 0.2)
      paper.drawImage(image, (width - wide) * (0.5 + way), (height - high) / 2, wide, high)
    }
    paper.globalAlpha = 1
  }

  const float = (part: number) => {
    const turn = part * 2 * Math.PI
    paper.fillStyle = shade
    paper.fillRect(0, 0, width, height)
    paper.fillStyle = '#ffffff66'
    paper.beginPath()
    paper.arc(width / 2, height * 0.46, 170 + 12 * Math.sin(turn), 0, 7)
    paper.fill()
    images.forEach((image, index) => {
      // The first object is in the centre, and the others circle around it.
      const angle = turn + (index * 2 * Math.PI) / 3
      const size = index ? 104 : 236 + 10 * Math.sin(turn * 2)
      const x = width / 2 + (index ? Math.cos(angle) * 150 : 0)
      const y = height * 0.46 + (index ? Math.sin(angle) * 250 : 10 * Math.sin(turn))
      paper.save()
      paper.translate(x, y)
      paper.rotate(0.12 * Math.sin(turn + index))
      paper.drawImage(image, -size / 2, -size / 2, size, size)
      paper.restore()
    })
  }

  const draw = ground ? float : pass
  // The first picture is fully visible at this time.
  draw(0.3 / images.length)
  const frame = canvas.toDataURL('image/jpeg', 0.8).split(',')[1] ?? ''

  const recorder = new MediaRecorder(canvas.captureStream(24), {
    mimeType: 'video/mp4;codecs=avc1.42E01E',
    videoBitsPerSecond: 450_000,
  })
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  const start = performance.now()
  draw(0)
  recorder.start()
  await new Promise<void>((resolve) => {
    const next = () => {
      const part = (performance.now() - start) / 1000 / seconds
      draw(part)
      if (part < 1) requestAnimationFrame(next)
      else resolve()
    }
    next()
  })
  recorder.stop()
  await stopped
  const bytes = new Uint8Array(await new Blob(parts).arrayBuffer())
  let text = ''
  for (const byte of bytes) text += String.fromCharCode(byte)
  return { video: btoa(text), frame }
}
