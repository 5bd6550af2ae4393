/** A payment channel of shops. */
export interface PayChannel {
  code: number
  name: string
  /** Limit per payment, in yuan. */
  limit?: number
  /** Only for purchases of franchise stores. */
  forPurchases?: boolean
}

/** The channels that every shop offers. */
export const payChannels = (): PayChannel[] => [
  { code: 130, name: '支付货款', forPurchases: true },
  { code: 1, name: '微信支付', limit: 10_000 },
  { code: 2, name: '支付宝' },
  { code: 118, name: '云闪付' },
  { code: 133, name: '银行卡快捷支付' },
  { code: 104, name: '货款余额', forPurchases: true },
]
