/** A way by which shops take money, by its code. */
export interface PayChannel {
  code: number
  name: string
  /** The most at once, in yuan. */
  limit?: number
  /** Only franchise stores pay with it. */
  forPurchases?: boolean
}

/** What every shop offers. */
export const payChannels = (): PayChannel[] => [
  { code: 130, name: '支付货款', forPurchases: true },
  { code: 1, name: '微信支付', limit: 10_000 },
  { code: 2, name: '支付宝' },
  { code: 118, name: '云闪付' },
  { code: 133, name: '银行卡快捷支付' },
  { code: 104, name: '货款余额', forPurchases: true },
]
