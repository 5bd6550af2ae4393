/*
 * Draws pictures as SVG text on request, in the colours of the theme named in the path. The
 * `/skins` route takes the first source that fits a name: an empty-list picture, an emoji, a
 * background from a table, and at last an icon found by pattern, so an unknown name still gets a
 * picture. The `/blank` route goes straight to the empty-list drawing. All drawings pass through
 * `svg`, which supplies the frame and the gradient. The parsed icon set is the one piece of state
 * kept between requests.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { Hono } from 'hono'
import { emojiImage, image } from './pictures'
import type { Variables } from './servers'

/** Pictures in the colours of each skin, and pictures for empty lists. */
const skins = {
  yellow: {
    light: '#ffc34a',
    deep: '#ff9a1f',
    pale: '#fff1d9',
    line: '#ffd79a',
    belowWhiteText: { light: '#e3650c', deep: '#c43d08' },
  },
  green: {
    light: '#66db70',
    deep: '#1fb85c',
    pale: '#e3f7e6',
    line: '#b3e8bf',
    belowWhiteText: { light: '#15914a', deep: '#0b6b35' },
  },
}
/**
 * A union of both palettes, so a colour has to exist in each skin before a drawing can read it
 * from a `Skin`.
 */
type Skin = (typeof skins)[keyof typeof skins]
/** The colours of a gradient. */
type Tones = Pick<Skin, 'light' | 'deep'>

/**
 * `content` fills shapes with the diagonal gradient through `url(#g)`, so the id here and in the
 * callers must stay the same. The ids `g`, `c` and `m` are fixed, which works while each picture
 * is a document of its own.
 */
const svg = (width: number, height: number, { light, deep }: Tones, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
${content}</svg>`

const glow = (x: number, y: number, size: number, opacity = 0.14) =>
  `<circle cx="${x}" cy="${y}" r="${size}" fill="#fff" opacity="${opacity}"/>`

/** Background for the top of a page or for a card, in the skin's colours. */
const background = (width: number, height: number, radius: number, tones: Tones) =>
  svg(
    width,
    height,
    tones,
    `<clipPath id="c"><rect width="${width}" height="${height}" rx="${radius}"/></clipPath><g clip-path="url(#c)">
<rect width="100%" height="100%" fill="url(#g)"/>${glow(width * 0.9, height * 0.05, height * 0.62)}${glow(width * 0.72, height * 1.02, height * 0.36)}${glow(width * 0.06, height * 0.96, height * 0.5, 0.1)}</g>`,
  )

/** A light card with a coloured band at the top. */
const sheet = (width: number, height: number, skin: Skin) =>
  svg(
    width,
    height,
    skin,
    `<clipPath id="c"><rect width="${width}" height="${height}" rx="32"/></clipPath><g clip-path="url(#c)">
<rect width="100%" height="100%" fill="#fff"/><rect width="100%" height="${height * 0.34}" fill="url(#g)"/>
${glow(width * 0.88, height * 0.04, height * 0.2)}${glow(width * 0.1, height * 0.3, height * 0.14, 0.1)}
<ellipse cx="${width / 2}" cy="${height * 0.36}" rx="${width * 0.7}" ry="${height * 0.08}" fill="#fff"/></g>`,
  )

/** A coupon with notches at its tear-off line. */
const ticket = (width: number, height: number, skin: Skin) =>
  svg(
    width,
    height,
    skin,
    `<mask id="m"><rect width="100%" height="100%" rx="20" fill="#fff"/><circle cx="${width * 0.7}" cy="0" r="16"/><circle cx="${width * 0.7}" cy="${height}" r="16"/></mask>
<g mask="url(#m)"><rect width="100%" height="100%" fill="url(#g)"/>${glow(width * 0.95, height * 0.1, height * 0.7)}
<path d="M${width * 0.7} 24V${height - 24}" stroke="#fff" stroke-width="3" stroke-dasharray="8 8" opacity=".6"/></g>`,
  )

const backgrounds: Record<string, (skin: Skin) => string> = {
  // For 750 × 520 the first glow has its centre at about (675, 26) and a radius of about 322, so
  // it reaches past the top and right edges. The clip path cuts it off there, and also rounds the
  // corners when the radius is not 0.
  mineBg: (skin) => background(750, 520, 0, skin),
  homeNavBgTop: (skin) => background(750, 360, 0, skin),
  homeNavBgBottom: (skin) => background(750, 360, 0, skin),
  pointsMallBg: (skin) => background(750, 480, 0, skin),
  // Passes the darker pair of tones instead of the whole skin, which keeps white text readable. It
  // fits because `background` needs just `light` and `deep`.
  storeCollectionCodeBg: (skin) => background(750, 1624, 0, skin.belowWhiteText),
  mealCouponHomeTopBgIcon: (skin) => background(750, 480, 0, skin),
  mealCouponMyTopBgIcon: (skin) => background(750, 480, 0, skin),
  mealCouponAccountBg: (skin) => background(750, 520, 0, skin),

  enterpriseNameBg: (skin) => background(702, 200, 24, skin),
  pointsBg: (skin) => background(702, 240, 24, skin),
  paymentBg: (skin) => background(702, 300, 24, skin),
  withdrawImmediatelyBg: (skin) => background(702, 280, 24, skin),
  bindToSuperiorsBg: (skin) => background(702, 160, 24, skin),
  mealCouponAccoutImage: (skin) => background(702, 300, 24, skin),
  mealCouponAccoutImageLeft: (skin) => background(702, 88, 16, skin),
  mealCouponAccoutImageright: (skin) => background(702, 88, 16, skin),
  mealCouponAccoutDetailImage: (skin) => background(702, 320, 24, skin),
  mealCouponAccoutIntegralImage: (skin) => background(702, 260, 24, skin),

  // The mask's white rectangle keeps the card, and its two circles, black by default, cut the
  // notches. At 694 × 152 they sit at about x = 486 on the top and bottom edges, and the dashed
  // line between them runs from y = 24 to 128.
  couponCardBg: (skin) => ticket(694, 152, skin),
  couponCardBg2: (skin) => ticket(694, 200, skin),
  // At 600 × 760 the coloured band is about 258 high. A white ellipse centred at about y = 274
  // covers its lower edge from about y = 213 in the middle, which gives the band a curved end.
  checkInBg: (skin) => sheet(600, 760, skin),
  submitSuccessBg: (skin) => sheet(590, 644, skin),
  mealCouponAccoutPwdBg: (skin) => sheet(690, 420, skin),
}

/**
 * Matched by the full name and looked up before the backgrounds and `signs`.
 */
const things: Record<string, string> = { loginImage: '1f6cd-fe0f' }

/** Icons by a part of their name; the first match is used. */
const signs: [RegExp, string][] = [
  [/mineOrderIcon1/, 'wallet'],
  [/mineOrderIcon2/, 'package'],
  [/mineOrderIcon3/, 'truck'],
  [/mineOrderIcon4/, 'chat-circle-dots'],
  [/mineOrderIcon5/, 'arrow-u-up-left'],
  [/promotionMineIcon11/, 'receipt'],
  [/promotionMineIcon10/, 'chart-line-up'],
  [/promotionMineIcon1/, 'list-checks'],
  [/promotionMineIcon2/, 'identification-card'],
  [/promotionMineIcon3/, 'lock-key'],
  [/promotionMineIcon4/, 'shopping-bag'],
  [/promotionMineIcon5/, 'warehouse'],
  [/promotionMineIcon6/, 'megaphone'],
  [/promotionMineIcon7/, 'credit-card'],
  [/promotionMineIcon8/, 'chart-bar'],
  [/promotionMineIcon9/, 'hand-coins'],
  [/Join1/, 'package'],
  [/Join2/, 'users-three'],
  [/Join3/, 'warehouse'],
  [/Join4/, 'truck'],
  [/homeTab/, 'house'],
  [/myTab/, 'user'],
  [/coop/i, 'handshake'],
  [/EnterpriseProduct|AIsale/i, 'shopping-bag'],
  [/qualification/i, 'certificate'],
  [/honor/i, 'medal'],
  [/phone/i, 'phone'],
  [/email/i, 'envelope-simple'],
  [/address/i, 'map-pin'],
  [/Info|Desc/, 'buildings'],
  [/supplier|logo$/i, 'storefront'],
  [/points|integral/i, 'coins'],
  [/rechargeOrder/i, 'piggy-bank'],
  [/businessOrder/i, 'storefront'],
  [/collect/i, 'star'],
  [/possess/i, 'ticket'],
  [/manage/i, 'chart-pie-slice'],
  [/cardInfo/i, 'bank'],
  [/password/i, 'lock-key'],
  [/record/i, 'clock-counter-clockwise'],
  [/payment|wallet/i, 'wallet'],
  [/feedBack/i, 'camera'],
  [/arrow/i, 'caret-right'],
  [/order|detail/i, 'receipt'],
]

interface IconSet {
  icons: Record<string, { body: string } | undefined>
}
/**
 * Filled by the first picture that needs an icon and shared by later requests. If reading or
 * parsing throws, it stays undefined and the next call tries again.
 */
let icons: IconSet | undefined
function icon(name: string) {
  icons ??= JSON.parse(
    readFileSync(createRequire(import.meta.url).resolve('@iconify-json/ph/icons.json'), 'utf8'),
  ) as IconSet
  // An icon missing from the set gives an empty string, so the picture is blank rather than an
  // error.
  return icons.icons[`${name}-duotone`]?.body ?? ''
}

/**
 * The order of `signs` decides: `promotionMineIcon11` also matches `/promotionMineIcon1/`, so the
 * longer numbers must stand first. A name without a match gets the sparkle. The group's `color` is
 * what `currentColor` in the icon's body resolves to.
 */
const sign = (name: string, { deep, ...skin }: Skin) =>
  svg(
    256,
    256,
    { deep, ...skin },
    `<g color="${deep}">${icon(signs.find(([part]) => part.test(name))?.[1] ?? 'sparkle')}</g>`,
  )

/**
 * Keys are the `type` in `/blank` requests and are case-sensitive. Other types fall back to one
 * common emoji in `emptyList`.
 */
const emptyLists: Record<string, string> = {
  shopCart: '1f6d2',
  message: '1f4ec',
  network: '1f4e1',
  video: '1f3ac',
  search: '1f50d',
  address: '1f4cd',
  order: '1f9fe',
  comment: '1f4ac',
  collect: '1f49d',
  coupon: '1f39f-fe0f',
}

/** Picture for an empty list: an object on a soft background. */
const emptyList = (type: string, skin: Skin) => {
  const { pale, line } = skin
  // Later shapes cover earlier ones, so the emoji has to come last, above the pale blob and the
  // shadow. Its width of 124 from x = 88 leaves 88 on the right too, which centres it in 300.
  return svg(
    300,
    300,
    skin,
    `<path d="M44 196c-26-62 18-134 92-142 42-5 62 20 96 40 42 25 44 92 6 118-34 23-176 30-194-16Z" fill="${pale}"/>
<ellipse cx="150" cy="238" rx="92" ry="11" fill="${line}" opacity=".55"/>
<path d="M58 92h34a13 13 0 0 0 0-26 20 20 0 0 0-38-2 14 14 0 0 0 4 28ZM212 72h28a10 10 0 0 0 0-20 16 16 0 0 0-30-1 11 11 0 0 0 2 21Z" fill="#fff"/>
<g stroke="${line}" stroke-width="4" stroke-linecap="round" fill="none"><path d="M246 128v14M239 135h14M40 148v10M35 153h10"/><circle cx="72" cy="118" r="5"/><circle cx="232" cy="186" r="4"/></g>
${emojiImage(emptyLists[type] ?? '1f4e6', 88, 108, 124)}`,
  )
}

export const skinPictures = new Hono<{ Variables: Variables }>()

/**
 * Any theme other than `green` gets the yellow skin, so an unknown theme is not an error.
 */
const skinOf = (theme: string) => (theme === 'green' ? skins.green : skins.yellow)

skinPictures.get('/skins/:theme/:name{\\w+\\.png}', (c) => {
  // The route's pattern allows no dot before `.png`, so this removes exactly the ending.
  const name = c.req.param('name').replace('.png', '')
  const skin = skinOf(c.req.param('theme'))
  // Must come before `sign`, whose patterns would also match such names. `default` is deliberately
  // no key of `emptyLists` and so leads to the fallback emoji.
  if (/NoData/.test(name)) return image(emptyList(/collect/i.test(name) ? 'collect' : 'default', skin))
  const thing = things[name]
  if (thing) return image(svg(120, 120, skin, emojiImage(thing, 6, 6, 108)))
  return image(backgrounds[name]?.(skin) ?? sign(name, skin))
})

skinPictures.get('/blank/:theme/:type{\\w+\\.png}', (c) =>
  image(emptyList(c.req.param('type').replace('.png', ''), skinOf(c.req.param('theme')))),
)
