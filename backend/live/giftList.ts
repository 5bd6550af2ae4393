import { picture } from '../pictures'
import { codePoints } from '../records/catalogue/emoji'

export interface Gift {
  id: string
  name: string
  sign: string
  /** In hundredths of fire power. */
  price: number
  icon: string
  /** A full-screen animation, for expensive gifts only. */
  animation: string
  /** Sold for money, as goods of a shop, instead of fire power. */
  asGoods?: boolean
}

const table = `
🌹 玫瑰 1
🍎 红苹果 1
👏 掌声 2
🍵 一杯茶 5
🧧 小红包 9.9
🎈 气球 19.9
🍉 甜西瓜 52
🎆 烟花 99 animation
🌾 丰收季 188 animation
🚜 拖拉机 520 animation
🚀 火箭 1314 animation
🧺 爱心果篮 29.9 animation goods
`

/** The gifts for viewers, cheapest first. */
export const gifts = table
  .trim()
  .split('\n')
  .map((line, index): Gift => {
    const [emoji = '', name = '', price, ...more] = line.split(' ')
    const sign = codePoints(emoji)
    return {
      id: String(301 + index),
      name,
      sign,
      price: Math.round(Number(price) * 100),
      icon: picture.sign(sign),
      animation: more.includes('animation') ? `/files/gifts/${sign}.svga` : '',
      asGoods: more.includes('goods'),
    }
  })

export const giftById = (id: unknown) => gifts.find((gift) => gift.id === String(id))
export const giftNamed = (name: string) => gifts.find((gift) => gift.name === name)!
