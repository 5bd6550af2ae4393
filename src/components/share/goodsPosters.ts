import { $globalData } from '@/common/settings'
import { truncate } from '@/common/texts/text'
import type { PosterBox, PosterPart } from './poster'

const fixed = (file: string) => `${$globalData.imgurlKelvoOne}${file}.png`
const pictures = {
  goodsHead: fixed('294fd428-ef86-4f0d-ab3c-763db783250a'),
  goodsCodeBand: fixed('45140a38-4c96-4b92-bfb1-0a23332f8935'),
  shopHead: fixed('137e3381-1fff-4217-9e80-dd50f600401e'),
  shopCodeBand: fixed('8aa8498c-4a05-4f1b-8d5a-54622d03729c'),
}

export interface Shown {
  name: string
  picture: string
  price: string
  /** The goods are paid with vouchers, not money. */
  forVouchers?: boolean
}

/** Shortens a name to one line of the poster. */
const short = (name: string) => truncate(name, 17)

function priceOf(price: string, forVouchers = false): PosterPart[] {
  const figures = { text: price, size: 28, color: '#FE1C1D', weight: 600 }
  const unit = (text: string, size: number) => ({ text, size, color: '#FE1C1D' })
  return forVouchers ? [figures, unit('提货劵', 16)] : [unit('¥', 20), figures]
}

export const goodsPoster = ({ name, picture, price, forVouchers }: Shown, code: PosterPart): PosterBox => ({
  width: 293,
  height: 505,
  radius: 8,
  fill: '#fff',
  parts: [
    { at: [0, 0], height: 80, radius: 8, fill: '#01B174', parts: [] },
    { at: [108, 0], picture: pictures.goodsHead, width: 84, height: 60 },
    { at: [0, 60], picture, width: 293, height: 273 },
    { at: [15, 340], text: short(name), size: 14 },
    { at: [15, 362], row: true, align: 'end', gap: 2, parts: priceOf(price, forVouchers) },
    { at: [16, 409], picture: pictures.goodsCodeBand, width: 262, height: 76 },
    { ...code, at: [203, 413] },
  ],
})

export const shopPoster = (
  { name, picture }: Omit<Shown, 'price' | 'forVouchers'>,
  code: PosterPart,
): PosterBox => ({
  width: 293,
  height: 370,
  radius: 8,
  fill: '#fff',
  parts: [
    { at: [0, 0], picture: pictures.shopHead, width: 293, height: 206, radius: [8, 8, 0, 0] },
    { at: [112, 171], fill: '#fff', radius: 12, width: 70, height: 70, parts: [] },
    { at: [116, 175], picture, width: 62, height: 62, radius: 8 },
    { at: [16, 247], width: 261, align: 'center', parts: [{ text: name, size: 13 }] },
    { at: [15, 280], picture: pictures.shopCodeBand, width: 262, height: 74 },
    { ...code, at: [203, 283] },
  ],
})
