import type { World } from '../records/world'
import { addNote, addSwitches } from './page'

/** Sets how customers at a shop's counter respond when their payment code is scanned. */
const behave = (label: string, customer: World['counter']['customer']) => ({
  label,
  run({ counter }: World) {
    counter.customer = customer
  },
})

addSwitches('柜台顾客', [
  behave('扫码后立即付款', 'pays'),
  behave('扫码后拒绝付款', 'refuses'),
  behave('扫码后迟迟不输密码', 'hesitates'),
  { label: '输入密码付款', run: ({ counter }) => `${counter.decide(true)}位顾客已付款` },
  { label: '放弃付款', run: ({ counter }) => `${counter.decide(false)}位顾客已离开` },
])

addNote(() => ({
  title: '柜台顾客的付款码',
  rows: [
    ['微信', '134567890123456789'],
    ['支付宝', '281234567890123456'],
  ],
}))
