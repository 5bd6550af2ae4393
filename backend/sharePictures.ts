/*
 * Draws pictures for sharing as SVG text and answers requests for them. The fixed ones take no
 * data from the request beyond their names. The two promotional posters carry their whole content
 * in the query: `goodsPosterAt` and `zonePosterAt` build the addresses, and the routes at the end
 * draw from them, so nothing is stored in between. These addresses begin with `/files` and the
 * routes do not, so the router has to be mounted there.
 */
import { Hono } from 'hono'
import { renderSVG } from 'uqr'
import { emojiImage, escaped, image } from './pictures'
import type { Variables } from './servers'

/** Fixed parts of share posters, and the picture shown after adding to a collection. */

const green = '#01b174'
/**
 * A complete attribute for `<text>`. The font names stand without quotes because the value itself
 * is in double quotes.
 */
const letters = 'font-family="PingFang SC,Noto Sans CJK SC,sans-serif"'

/**
 * Coordinates use the given size, while the picture is three times as large: 84 by 60 becomes 252
 * by 180. The content is inserted as it is, so texts from outside must be escaped before.
 */
const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width * 3}" height="${height * 3}">${content}</svg>`

/** Shown beside a QR code, with a white field for it on the right. */
const codeBand = (height: number, title: string, line: string) =>
  svg(
    262,
    height,
    `<rect x=".5" y=".5" width="261" height="${height - 1}" rx="10" fill="#f1fbf6" stroke="${green}" stroke-dasharray="4 3"/>
<rect x="184" y="1" width="74" height="${height - 2}" rx="8" fill="#fff"/>
<text x="14" y="${height / 2 - 6}" font-size="15" font-weight="600" fill="#333" ${letters}>${title}</text>
<rect x="13" y="${height / 2 + 4}" width="${line.length * 11 + 18}" height="20" rx="10" fill="${green}"/>
<text x="22" y="${height / 2 + 18}" font-size="11" fill="#fff" ${letters}>${line}</text>`,
  )

/**
 * The keys are file names without `.png`, as requests contain them. A changed key would no longer
 * be found by the route below.
 */
const drawings: Record<string, () => string> = {
  /** Header of a goods poster. */
  '294fd428-ef86-4f0d-ab3c-763db783250a': () =>
    svg(
      84,
      60,
      `<text x="42" y="33" font-size="23" font-weight="800" fill="#fff" text-anchor="middle" font-family="Arial,sans-serif">Tavix</text>
<text x="42" y="48" font-size="9" fill="#fff" opacity=".9" text-anchor="middle" ${letters}>农特优品 振兴乡村</text>`,
    ),
  '45140a38-4c96-4b92-bfb1-0a23332f8935': () => codeBand(76, '长按识别二维码', '查看商品详情'),
  /** Header of a shop poster. */
  '137e3381-1fff-4217-9e80-dd50f600401e': () =>
    svg(
      293,
      206,
      `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#2fd08f"/><stop offset="1" stop-color="${green}"/></linearGradient></defs>
<rect width="293" height="206" fill="url(#g)"/><circle cx="250" cy="24" r="86" fill="#fff" opacity=".12"/><circle cx="24" cy="190" r="70" fill="#fff" opacity=".1"/>
<text x="24" y="62" font-size="26" font-weight="700" fill="#fff" ${letters}>发现一家好店</text>
<text x="24" y="88" font-size="13" fill="#fff" opacity=".9" ${letters}>产地直发 · 用心经营</text>${emojiImage('1f3ea', 186, 70, 92)}`,
    ),
  '8aa8498c-4a05-4f1b-8d5a-54622d03729c': () => codeBand(74, '长按识别二维码', '进店逛逛'),
}

/**
 * Both states share one layout and differ in the emoji and the text.
 */
const collected = (isCollected: boolean) =>
  svg(
    144,
    138,
    `<rect width="144" height="138" rx="18" fill="#000" opacity=".72"/>${emojiImage(isCollected ? '1f49d' : '1f494', 40, 20, 64)}
<text x="72" y="114" font-size="15" fill="#fff" text-anchor="middle" ${letters}>${isCollected ? '收藏成功' : '已取消收藏'}</text>`,
  )

/** Watermark over a shop's documents, so that they cannot be used elsewhere. */
const papersMark = () =>
  svg(
    375,
    375,
    Array.from(
      { length: 9 },
      (_, index) =>
        `<text x="${(index % 3) * 150 - 30}" y="${Math.floor(index / 3) * 125 + 75}" font-size="15" fill="#000" opacity=".14" transform="rotate(-24 ${(index % 3) * 150} ${Math.floor(index / 3) * 125 + 75})" ${letters}>仅供Tavix资质公示</text>`,
    ).join(''),
  )

export const sharePictures = new Hono<{ Variables: Variables }>()

// The pattern allows only hyphens, digits and the letters a to f before `.png`. Names such as
// `newsHead.png` therefore pass by and reach their own routes, and an unknown name that does fit
// goes on to `next`.
sharePictures.get('/kelvo-one/:name{[-\\da-f]+\\.png}', async (c, next) => {
  const draw = drawings[c.req.param('name').replace('.png', '')]
  return draw ? image(draw()) : next()
})
// `collectionsB.png` is the picture for an added item, `collectionsA.png` the one for a removed
// item.
sharePictures.get('/app/test/static/app-plus/:name{collections[AB]\\.png}', (c) =>
  image(collected(c.req.param('name') === 'collectionsB.png')),
)
/** Header of the application form for franchise stores. */
sharePictures.get('/app/franchise/join.png', () =>
  image(
    svg(
      375,
      220,
      `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#ffe7c2"/><stop offset="1" stop-color="#ffc078"/></linearGradient></defs>
<rect width="375" height="220" fill="url(#g)"/><circle cx="300" cy="130" r="96" fill="#fff" opacity=".35"/>
<text x="24" y="112" font-size="28" font-weight="800" fill="#5c3310" ${letters}>加入zev</text>
<text x="24" y="142" font-size="14" fill="#7a4a1c" ${letters}>留下信息，客服会尽快联系你</text>${emojiImage('1f3ea', 232, 66, 124)}`,
    ),
  ),
)

/** Shown below the franchise poster, with room for the code. Each of its two pages has its own. */
const franchiseBand = (deep: string, pale: string) =>
  svg(
    267,
    83,
    `<rect width="267" height="83" rx="10" fill="${pale}"/><rect x="187" y="5" width="72" height="72" rx="8" fill="#fff"/>
<text x="14" y="36" font-size="16" font-weight="700" fill="${deep}" ${letters}>和我一起开家好店</text>
<text x="14" y="58" font-size="11" fill="${deep}" ${letters}>长按识别二维码 了解加盟</text>`,
  )
sharePictures.get('/kelvo-one/franchiseA.png', () => image(franchiseBand('#2f6b1c', '#e4f5dc')))
sharePictures.get('/kelvo-one/franchiseB.png', () => image(franchiseBand('#8a4a10', '#ffefd9')))

/** Header of an article's poster. */
const newsHead = () =>
  svg(
    316,
    100,
    `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#3fd89a"/><stop offset="1" stop-color="${green}"/></linearGradient></defs>
<rect width="316" height="100" fill="url(#g)"/><circle cx="262" cy="20" r="70" fill="#fff" opacity=".14"/>
<text x="18" y="50" font-size="24" font-weight="700" fill="#fff" ${letters}>农优资讯</text>
<text x="18" y="74" font-size="12" fill="#fff" opacity=".92" ${letters}>发现一个宝藏资讯，分享给你</text>${emojiImage('1f4f0', 224, 16, 68)}`,
  )

// Several pictures call their gradient `g`. That works while each is loaded as a picture of its
// own; placed inline in one page, they would share the first definition.
sharePictures.get('/kelvo-one/newsHead.png', () => image(newsHead()))
// Nine marks in three rows of three. The one with index 4 starts at x 120, y 200 and is turned
// around the point (150, 200).
sharePictures.get('/kelvo-one/papersMark.png', () => image(papersMark()))

/** Posters that a server generates: for goods of the zone or the whole zone, with a code that opens it. */
interface Promoted {
  /**
   * An address whose query may name an emoji. The poster shows that emoji, not the picture itself.
   */
  picture: string
  name: string
  /**
   * Without the currency sign, which the drawing adds.
   */
  price: string
}
/**
 * Encoding keeps a link with a query of its own in one piece: `/a?id=1&b=2` becomes
 * `%2Fa%3Fid%3D1%26b%3D2`. Unencoded, `b` would be taken for a field of the poster.
 */
export const goodsPosterAt = (goods: Promoted, link: string) =>
  `/files/posters/goods.svg?${new URLSearchParams({ ...goods, link }).toString()}`
export const zonePosterAt = (link: string) =>
  `/files/posters/zone.svg?${new URLSearchParams({ link }).toString()}`

/**
 * Counts code points, so an emoji made of two UTF-16 units is not cut in half. With a limit of 15,
 * a text of 15 stays whole, and one of 16 becomes 14 and the ellipsis.
 */
const shorter = (text: string, most: number) =>
  [...text].length > most ? `${[...text].slice(0, most - 1).join('')}…` : text

/**
 * Draws the frame that both posters share. `title` is escaped here, but `below` is inserted as
 * markup, so its callers must escape what they put into it.
 */
function promotion(things: string[], title: string, below: string, link: string) {
  // Places the code as a nested `<svg>` in the lower right corner of the white card. This relies
  // on the output of `renderSVG` containing `<svg ` with a space; otherwise the code would have no
  // position or size.
  const code = renderSVG(link, { border: 1 }).replace('<svg ', '<svg x="206" y="366" width="76" height="76" ')
  // The first emoji is drawn large, and the others go to (34, 240) and (210, 110). A fourth would
  // land at x 386, outside the width of 300.
  const [first = '1f381', ...others] = things
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 460" width="600" height="920">
<defs><linearGradient id="g" x2=".3" y2="1"><stop stop-color="#ffe3b8"/><stop offset="1" stop-color="#ffb05a"/></linearGradient></defs>
<rect width="300" height="460" fill="url(#g)"/><text x="150" y="42" font-size="20" font-weight="700" fill="#7a3d0a" text-anchor="middle" ${letters}>好物专区</text>
<text x="150" y="62" font-size="11" fill="#8f5420" text-anchor="middle" ${letters}>产地直供 · 好友推荐</text>
<rect x="16" y="78" width="268" height="366" rx="16" fill="#fff"/><rect x="26" y="88" width="248" height="230" rx="12" fill="#fff5e6"/>
${emojiImage(first, 80, 128, 140)}${others.map((thing, index) => emojiImage(thing, 34 + index * 176, 240 - index * 130, 56, index ? 14 : -12)).join('')}
<text x="28" y="346" font-size="15" font-weight="600" fill="#222" ${letters}>${escaped(title)}</text>${below}
<text x="28" y="432" font-size="10" fill="#999" ${letters}>长按识别二维码，去看看</text>${code}</svg>`
}

sharePictures.get('/posters/goods.svg', (c) => {
  const { picture = '', name = '', price = '', link = '' } = c.req.query()
  // For a picture `a.svg?emoji=1f34e` this gives `1f34e`. An address without a query, or without
  // this field, leads to the default.
  const thing = new URLSearchParams(picture.split('?')[1]).get('emoji') ?? '1f381'
  const cost = `<text x="28" y="388" font-size="26" font-weight="700" fill="#e8401c" font-family="Arial,sans-serif"><tspan font-size="15">¥</tspan>${escaped(price)}</text>`
  return image(promotion([thing], shorter(name, 15), cost, link))
})
sharePictures.get('/posters/zone.svg', (c) => {
  const line = `<text x="28" y="374" font-size="12" fill="#8a6a4a" ${letters}>厂家和农场自己卖，少一道手</text>`
  // The first is the large one in the middle.
  const things = ['1f9fa', '1f36f', '1f377']
  return image(promotion(things, '发现一批宝藏好物', line, c.req.query('link') ?? ''))
})
