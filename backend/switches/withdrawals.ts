import { decide, withdrawalStates, type WithdrawalState } from '../records/book'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Decides on all open withdrawals of shops and users as the mall or its bank. */
const moves = (label: string, state: WithdrawalState, usual?: string) => ({
  label,
  ask: usual && '原因',
  run({ book }: World, reason: string) {
    const moved = book.withdrawals.filter((each) => decide(each, state, reason || usual))
    return `${label}：${moved.length}笔`
  },
})

addSwitches('货款提取', [
  moves('审核通过，等银行打款', withdrawalStates.atBank),
  moves('银行打款成功', withdrawalStates.paid),
  moves('银行打款失败', withdrawalStates.failed, '收款银行退回：账户名称与开户信息不符'),
  moves('驳回提取申请', withdrawalStates.refused, '收款账户信息有误，请核对后重新申请'),
  moves('暂缓结算', withdrawalStates.putOff, '结算资料待补充'),
  {
    label: '好收银入账100元',
    ask: '商家手机号',
    run({ book, users, shops }, phone) {
      const shop = shops.ofOwner(users.byPhone(phone)?.userId ?? '')
      if (!shop) return `没有手机号为“${phone}”的商家`
      book.write({ owner: shop.id, wallet: 'register', kind: 'sale', amount: 10_000 })
      return `${shop.name}：好收银入账100.00`
    },
  },
])
