/*
 * Turns text tables of goods, one text per shop id, into `Goods` records. `readGoods` walks the
 * lines: a heading that starts with `#` sets the product type for the lines below it, and other
 * lines go to `readLine`. That splits a line into columns, has `readSpecifications` parse the
 * variants and lays the line's marks over a set of defaults. Unknown product types, unknown marks
 * and missing prices throw, so a typing error in a table does not pass unnoticed.
 */
import { picture } from '../../pictures'
import { videoFile } from '../../videos'
import type { ProductType } from './categories'
import { numbersFrom } from './chance'
import { codePoints } from './emoji'
import type { Goods, Sku } from './goods'
import { shopSeeds } from './shops'

/** What the marks at the end of a line set. Marks without fields concern stock and videos. */
const marks: Record<string, Partial<Goods>> = {
  voucher: { productType: 1, salesModeId: 4 },
  shared: { salesModeId: 1 },
  direct: { productType: 3 },
  earn8: { commission: 8 },
  earn12: { commission: 12 },
  mall: { ofMall: true },
  franchise: { franchise: true },
  coming: { state: 'coming', startsLater: true },
  off: { state: 'off' },
  stopped: { state: 'stopped' },
  expired: { state: 'expired' },
  review: { state: 'review', listedAt: Date.UTC(2026, 0, 2) },
  refused: {
    state: 'refused',
    refusal: '首图有水印，请换成清晰的实拍图',
    listedAt: Date.UTC(2026, 0, 2),
  },
  soldout: {},
  pickup: { delivery: '1' },
  both: { delivery: '1,2' },
  local: { delivery: '1,3' },
  min2: { minimum: 2 },
  min6: { minimum: 6 },
  points: { supportsPoints: true },
  norefund: { refundable: false },
  video: {},
  galleryVideo: {},
}

/** Reads a table of goods and numbers them from `firstId` on. */
export function readGoods(table: Record<string, string>, types: ProductType[], firstId: number) {
  // Runs on across shops, and headings do not advance it: with `firstId` 100, two goods, a heading
  // and a third line of goods give 100, 101 and 102.
  let count = 0
  return Object.entries(table).flatMap(([shopId, lines]) => {
    let typeId = ''
    return lines
      .trim()
      .split('\n')
      .flatMap((line) => {
        if (!line.startsWith('#')) return readLine(line, firstId + count++, shopId, typeId)
        const type = types.find(({ name }) => name === line.slice(2))
        if (!type) throw new Error(`There is no product type "${line.slice(2)}"`)
        typeId = type.id
        return []
      })
  })
}

function readLine(line: string, number: number, shopId: string, typeId: string): Goods {
  const [title = '', point = '', specifications = '', marked = ''] = line.split(' | ')
  // Only the first space divides emoji from name, so "🍊 沃柑原汁 一瓶六个果" keeps the space inside its
  // name.
  const gap = title.indexOf(' ')
  const name = title.slice(gap + 1)
  const emoji = codePoints(title.slice(0, gap))
  const id = String(number)
  const tone = number % 8
  // An empty column splits into one empty string, which `markNamed` would reject.
  const marksOfLine = marked.split(' ').filter(Boolean)
  const random = numbersFrom(number)

  const specified = readSpecifications(specifications).map(({ spec, price, look }, index) => ({
    id: `${id}${String(index + 1).padStart(2, '0')}`,
    name: spec,
    price,
    cost: Math.round(price * 0.7),
    picture: picture.goods(emoji, tone + look),
    stock: marksOfLine.includes('soldout') ? 0 : random(12, 600),
    sold: marksOfLine.includes('coming') ? 0 : random(3, random(40, 9000)),
  }))
  if (!specified.length) throw new Error(`Goods without a specification: ${line}`)
  // A percentage shared by all specifications of the line. With 120, a price of 5990 fen gives
  // 718.8, rounded to 719 and multiplied to 7190 fen.
  const usual = random(112, 145)
  const skus = specified.map((sku): Sku => ({
    ...sku,
    marketPrice: Math.round((sku.price * usual) / 1000) * 10,
  }))

  // The marks are spread last to replace the defaults, and a later mark beats an earlier one:
  // "direct min2 earn8" gives product type 3, minimum 2 and commission 8.
  return {
    id,
    shopId,
    typeId,
    name,
    point,
    pictures: [0, 1, 2, 3].map((view) => picture.goods(emoji, tone, view)),
    detail: describe(name, point, emoji, tone),
    productType: 0,
    commission: 5,
    franchise: false,
    state: 'selling',
    delivery: shopSeeds.find((shop) => shop.id === shopId)?.delivery ?? '2',
    minimum: 1,
    refundable: true,
    supportsPoints: false,
    listedAt: Date.UTC(2026, 0, 1) - random(1, 300) * 86_400_000,
    skus,
    video: marksOfLine.includes('video') ? videoFile(videoOf(typeId)) : undefined,
    galleryVideo: marksOfLine.includes('galleryVideo') ? videoFile(videoOf(typeId)) : undefined,
    ...Object.assign({}, ...marksOfLine.map(markNamed)),
  }
}

/** By group of goods. */
const videos = ['orchard', 'field', 'tea', 'home', 'home', 'home', 'play', 'play', 'play', 'field'] as const
/**
 * Drops the last two digits of the type id and counts groups from 1: "302" gives 3 and so 'tea'.
 * An empty id falls back to 'field'.
 */
const videoOf = (typeId: string) => videos[Number(typeId.slice(0, -2)) - 1] ?? 'field'

function markNamed(mark: string) {
  const meaning = marks[mark]
  if (!meaning) throw new Error(`There is no mark "${mark}"`)
  return meaning
}

interface Specification {
  spec: string
  price: number
  /** Index of the first part of the specification: "米白 M" and "米白 L" share a picture. */
  look: number
}

const priced = /^(.*) ([\d./]+)$/
/**
 * Rounds because 19.99 * 100 is slightly below 1999 in floating point. Missing, malformed and zero
 * prices all throw.
 */
function fen(yuan = '') {
  const price = Math.round(Number(yuan) * 100)
  if (!price) throw new Error(`There is no price in "${yuan}"`)
  return price
}

/**
 * Reads either a grid or a list. "米白/黑 × M/L 59.00/69.00" is a grid: prices follow the second
 * part, so both M cost 5900 fen and both L 6900, and a size without its own price takes the first
 * one. The spaces around × matter: "500毫升×2 216.00" is a plain name in a list, where each entry
 * has its own price and look.
 */
function readSpecifications(text: string): Specification[] {
  const [, names = '', prices = ''] = priced.exec(text) ?? []
  const [first, second] = names.split(' × ')
  if (first && second) {
    const each = prices.split('/')
    return first
      .split('/')
      .flatMap((one, look) =>
        second
          .split('/')
          .map((two, place) => ({ spec: `${one} ${two}`, price: fen(each[place] ?? each[0]), look })),
      )
  }
  return text.split(', ').map((part, look) => {
    const [, spec = '', price] = priced.exec(part) ?? []
    if (!spec) throw new Error(`A specification needs a name and a price: ${part}`)
    return { spec, price: fen(price), look }
  })
}

const promises = [
  ['产地直采', '从源头到你家，少一道转手'],
  ['安心到家', '坏损包赔 · 七天无忧'],
]

const describe = (name: string, point: string, emoji: string, tone: number) =>
  `<p>${point}</p>` +
  [[name.split(' ')[0] ?? name, point], ...promises]
    .map(
      ([title = '', text = ''], index) =>
        `<img src="${picture.story(title, text, emoji, tone + index)}" alt="${title}">`,
    )
    .join('')
