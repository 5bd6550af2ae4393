import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { renderSVG } from 'uqr'
import { dishes } from './dishes'
import { photograph } from './photograph'
import { sendFile } from './sendFile'
import { videos, wantsPicture } from './videos'

/**
 * Pictures for all pages: 3D emoji on soft gradients. An emoji is identified by its code points, as in the emoji
 * package ("1f34e").
 */
const packageFile = createRequire(import.meta.url).resolve('@lobehub/fluent-emoji-3d/package.json')
export const emojiFile = (code: string) => packageFile.replace('package.json', `assets/${code}.webp`)

const tones = [
  ['#fff3dc', '#ffd9a0'],
  ['#ffe9e4', '#ffc2b5'],
  ['#eaf7e4', '#bfe6b0'],
  ['#e6f2ff', '#b9d8fb'],
  ['#f3ecff', '#d5c2f7'],
  ['#fdeef5', '#f9c4dc'],
  ['#e5f8f5', '#aee5dc'],
  ['#f5f2ec', '#ddd3c2'],
] as const

const address = (kind: string, query: Record<string, string | number>) =>
  `/files/pictures/${kind}.svg?${new URLSearchParams(Object.entries(query).map(([key, value]) => [key, String(value)]))}`

/** Addresses of pictures for seeded records. */
export const picture = {
  /** A square picture of goods. Views 0 to 3: alone, tilted, close up, in a group. */
  goods: (emoji: string, tone = 0, view = 0) => address('goods', { emoji, tone, view }),
  avatar: (emoji: string, tone = 3) => address('avatar', { emoji, tone }),
  /** A banner, by default 702 × 280. */
  banner: (title: string, text: string, emoji: string, tone = 0, width = 702, height = 280) =>
    address('banner', { title, text, emoji, tone, width, height }),
  /** A tall picture for a goods description. */
  story: (title: string, text: string, emoji: string, tone = 0) =>
    address('story', { title, text, emoji, tone }),
  /** A full-screen slide. */
  slide: (title: string, text: string, emoji: string, tone = 0) =>
    address('slide', { title, text, emoji, tone }),
  /** An icon on a transparent background. */
  sign: (emoji: string) => address('sign', { emoji }),
  /** A QR code with this text. */
  code: (text: string) => address('code', { text }),
}

const loaded = new Map<string, string>()
export function emojiImage(code: string, x: number, y: number, size: number, turn = 0) {
  if (!loaded.has(code)) {
    let data = ''
    try {
      data = readFileSync(emojiFile(/^[\da-f-]+$/.test(code) ? code : '1f381')).toString('base64')
    } catch {
      console.warn(`There is no emoji ${code}`)
    }
    loaded.set(code, data)
  }
  const turned = turn ? ` transform="rotate(${turn} ${x + size / 2} ${y + size / 2})"` : ''
  return `<image href="data:image/webp;base64,${loaded.get(code)}" x="${x}" y="${y}" width="${size}" height="${size}"${turned}/>`
}

/** Escapes text for SVG and HTML. */
export const escaped = (text: string) => text.replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`)

function svg(width: number, height: number, tone: number, content: string) {
  const [light, deep] = tones[Math.abs(tone) % tones.length]!
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient>
<radialGradient id="s"><stop stop-color="#000" stop-opacity=".22"/><stop offset="1" stop-color="#000" stop-opacity="0"/></radialGradient></defs>
${content}</svg>`
}
const background = '<rect width="100%" height="100%" fill="url(#g)"/>'
const text = (
  value: string,
  x: number,
  y: number,
  size: number,
  style = 'font-weight="700" fill="#3a2c1c"',
) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-family="PingFang SC,Noto Sans CJK SC,sans-serif" ${style}>${escaped(value)}</text>`

/** A wide banner: text on the left, emoji on the right. */
function beside(w: number, h: number, title: string, line: string, emojis: string[]) {
  const size = h * 0.74
  const letters = h * 0.1 + 18
  const left = Math.max(h * 0.13, w * 0.052)
  const art = emojis.map((code, index) =>
    emojiImage(
      code,
      w - size * (1.12 + index * 0.62),
      h * (0.13 + index * 0.1),
      size * (1 - index * 0.22),
      index * -12,
    ),
  )
  return (
    `<circle cx="${w * 0.82}" cy="${h * 0.5}" r="${h * 0.62}" fill="#fff" opacity=".35"/>${art.reverse().join('')}` +
    text(title, left, h * 0.5 + letters * (line ? -0.05 : 0.35), letters) +
    text(line, left, h * 0.5 + letters * 1.1, letters * 0.56, 'fill="#6b5842"')
  )
}

/** A tall or square banner: text at the top, emoji below. */
function below(w: number, h: number, title: string, line: string, emojis: string[]) {
  const letters = Math.max(28, w * 0.115)
  const left = Math.max(16, w * 0.08)
  const top = title ? letters * (line ? 2.5 : 1.8) : 0
  const size = title && w > h ? h * 0.62 : Math.min(w * 0.8, (h - top) * 0.86)
  const x = title ? w - size - left * 0.6 : (w - size) / 2
  const y = h - size - Math.max(left * 0.6, (h - top - size) / 2)
  const art = emojis.map((code, index) =>
    emojiImage(
      code,
      Math.max(left * 0.4, x - index * size * 0.3),
      y + index * size * 0.48,
      size * (1 - index * 0.45),
      index * -12,
    ),
  )
  return (
    `<circle cx="${x + size / 2}" cy="${y + size / 2}" r="${size * 0.62}" fill="#fff" opacity=".35"/>${art.join('')}` +
    text(title, left, letters * 1.45, letters) +
    text(line, left, letters * 2.35, letters * 0.56, 'fill="#6b5842"')
  )
}

const drawings: Record<string, (query: Record<string, string>) => string> = {
  goods({ emoji = '1f381', tone = '0', view = '0' }) {
    const shadow = '<ellipse cx="200" cy="326" rx="120" ry="20" fill="url(#s)"/>'
    const views = [
      shadow + emojiImage(emoji, 72, 66, 256),
      '<circle cx="200" cy="200" r="150" fill="#fff" opacity=".45"/>' + emojiImage(emoji, 80, 80, 240, -14),
      emojiImage(emoji, 10, 24, 400, 8),
      shadow +
        emojiImage(emoji, 20, 110, 190, -10) +
        emojiImage(emoji, 190, 110, 190, 10) +
        emojiImage(emoji, 96, 130, 208),
    ]
    return svg(400, 400, Number(tone), background + (views[Number(view)] ?? views[0]))
  },
  avatar: ({ emoji = '1f642', tone = '3' }) =>
    svg(120, 120, Number(tone), background + emojiImage(emoji, 16, 18, 88)),
  code: ({ text = '' }) => renderSVG(text),
  sign: ({ emoji = '1f381' }) => svg(120, 120, 0, emojiImage(emoji, 6, 6, 108)),
  banner({ title = '', text: line = '', emoji = '1f381', tone = '0', width = '702', height = '280' }) {
    const [w, h] = [Number(width), Number(height)]
    const draw = w / h > 1.5 ? beside : below
    return svg(w, h, Number(tone), background + draw(w, h, title, line, emoji.split(',')))
  },
  slide({ title = '', text: line = '', emoji = '1f381', tone = '0' }) {
    const [thing = '', second] = emoji.split(',')
    const centred = 'text-anchor="middle"'
    return svg(
      750,
      1624,
      Number(tone),
      `${background}<circle cx="375" cy="860" r="330" fill="#fff" opacity=".28"/><circle cx="375" cy="860" r="240" fill="#fff" opacity=".35"/>
<ellipse cx="375" cy="1110" rx="190" ry="26" fill="url(#s)"/>` +
        emojiImage(thing, 165, 640, 420) +
        (second ? emojiImage(second, 470, 950, 180, 12) : '') +
        text(title, 375, 380, 76, `font-weight="700" fill="#3a2c1c" ${centred}`) +
        text(line, 375, 452, 34, `fill="#6b5842" letter-spacing="3" ${centred}`),
    )
  },
  story: ({ title = '', text: line = '', emoji = '1f381', tone = '0' }) =>
    svg(
      750,
      900,
      Number(tone),
      `${background}<circle cx="375" cy="520" r="280" fill="#fff" opacity=".4"/><ellipse cx="375" cy="760" rx="190" ry="28" fill="url(#s)"/>` +
        emojiImage(emoji, 165, 320, 420) +
        text(title, 375, 130, 52, 'font-weight="700" fill="#3a2c1c" text-anchor="middle"') +
        text(line, 375, 196, 28, 'fill="#6b5842" text-anchor="middle"'),
    ),
}

/** Emoji for the app's own pictures, chosen by a word in the file's name. All others show a gift. */
const emojisByName: [RegExp, string][] = [
  [/cart/i, '1f6d2'],
  [/clock/i, '23f0'],
  [/login/i, '1f6cd-fe0f'],
  [/message/i, '1f4ec'],
  [/network/i, '1f4e1'],
  [/video/i, '1f3ac'],
  [/seeding/i, '1f331'],
  [/search/i, '1f50d'],
  [/address/i, '1f4cd'],
  [/order/i, '1f4e6'],
  [/comment/i, '1f4ac'],
  [/collect/i, '2b50'],
  [/coupon/i, '1f39f-fe0f'],
]

/** The three entries of the home tab: title, emoji, tone. */
const homeEntries: Record<string, [title: string, emoji: string, tone: string]> = {
  countryside: ['最美乡村', '1f3de-fe0f', '2'],
  vouchers: ['提货劵商城', '1f39f-fe0f', '0'],
  live: ['好物直播', '1f4f9', '4'],
}

export const pictures = new Hono<{ Variables: { world: { uploads: Map<string, File> } } }>()

pictures.get('/pictures/:name{.+\\.svg}', (c) => {
  const draw = drawings[c.req.param('name').replace('.svg', '')]
  // The app may request a resized picture with a second question mark. The stand-in returns the full size.
  const query = Object.entries(c.req.query()).map(([key, value]) => [key, value.replace(/\?x-oss-.*/, '')])
  return draw ? image(draw(Object.fromEntries(query))) : c.notFound()
})

pictures.route('/videos', videos)
pictures.route('/dishes', dishes)

const frameOf = (key: string) => `${key}.frame`

/** Accepts files from any origin. */
pictures.use('/uploads', cors())

/**
 * Receives a file for an upload that a server has prepared. Until then the upload is an empty file named after its
 * token. The app sends a frame along with each video, since videos are not decoded here.
 */
pictures.post('/uploads', async (c) => {
  const { uploads } = c.var.world
  const { file, token, frame } = await c.req.parseBody()
  const [key] = [...uploads].find(([, kept]) => kept.size === 0 && kept.name === token) ?? []
  if (!(file instanceof File) || !key) return c.json({ error: 'bad token' }, 401)
  uploads.set(key, file)
  if (typeof frame === 'string') {
    const picture = Buffer.from(frame.replace(/^.*,/, ''), 'base64')
    uploads.set(frameOf(key), new File([picture], 'frame.jpg', { type: 'image/jpeg' }))
  }
  return c.json({ key })
})

/** Users may upload any file. Only types that pages show keep their content type; all others are downloads. */
pictures.get('/uploads/:name', (c) => {
  const name = c.req.param('name')
  const file = c.var.world.uploads.get(wantsPicture(c) ? frameOf(name) : name)
  if (!file)
    return wantsPicture(c)
      ? c.redirect('/files/videos/unseen.mp4?x-oss-process=video/snapshot')
      : c.notFound()
  const isShown = /^(image|video|audio)\/[\w.-]+$/.test(file.type)
  return sendFile(c, file, isShown ? file.type : 'application/octet-stream')
})

pictures.get('/app/home/:name{\\w+\\.png}', (c) => {
  const [title, emoji, tone] = homeEntries[c.req.param('name').replace('.png', '')] ?? ['', '1f381', '0']
  return image(drawings.banner!({ title, emoji, tone, width: '220', height: '150' }))
})

pictures.get('/kelvo/live/room.png', () =>
  image(drawings.slide!({ title: '', text: '', emoji: '1f4f9', tone: '3' })),
)

pictures.get('/*', (c) => {
  const emoji = emojisByName.find(([word]) => word.test(c.req.path))?.[1] ?? '1f381'
  return image(drawings.sign!({ emoji }))
})

/** Drawings with text remain SVG, since only the visitor's machine is certain to have the fonts. */
export async function image(drawing: string) {
  const isPhoto = drawing.includes('data:image/webp') && !drawing.includes('<text')
  return new Response(isPhoto ? await photograph(drawing) : drawing, {
    headers: { 'content-type': isPhoto ? 'image/webp' : 'image/svg+xml', 'cache-control': 'max-age=86400' },
  })
}
