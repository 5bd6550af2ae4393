import type { MarketAccount, MarketCardChange, MarketCardReview } from '../../src/common/api/promotionAccount'
import type { MarketUser } from '../../src/common/signIn/marketSignIn'
import { timeText } from '../dates'
import { identityOf } from '../records/identities'
import { form, ok, promotion, refuse } from '../servers'
import type { Account } from './accounts'
import { own } from './calls'
import { marketOf } from './records'

/** Who somebody is in the market: signed in by his sign-in to the mall, and what he has told of himself. */

const proofOf = ({ user, verified }: Account) => {
  if (!verified) return { auditStatus: 0 }
  const { realName, idNumber: cardNumber, front, back } = identityOf(user)
  return { auditStatus: 2, realName, cardNumber, cardFrontImageUrl: front, cardBackImageUrl: back }
}

promotion.post('/api/common/login/loginFromVREL', (c) => {
  const { world, cipher } = c.var
  const { phone = '', vrelToken } = form(c)
  // Anybody could encrypt a phone number: his token tells whether he is who he says.
  const user = world.users.byToken(vrelToken)
  if (!user) return refuse(c, '登录已失效，请重新登录', 1011004)
  if (cipher.open(phone) !== user.phone) return refuse(c, '手机号与登录账号不一致')
  if (world.conditions.promotionSuspended) return refuse(c, '账号已暂停使用', '-101')
  const account = marketOf(world).accounts.of(user)
  const { auditStatus, realName, cardNumber } = proofOf(account)
  const loginUser: MarketUser = {
    id: account.id,
    accounts: user.phone,
    phone: user.phone,
    auditStatus,
    realName,
    cardNumber,
  }
  return ok(c, cipher.seal({ loginUser, token: world.promotionSignIns.issue(user) }))
})

own('/api/login/queryUserByAccounts', (c, account) => {
  const { user, password, card } = account
  if (form(c).accounts !== user.phone) return refuse(c, '无权查看该账号')
  return ok(
    c,
    c.var.cipher.seal({
      id: account.id,
      phone: user.phone,
      userName: user.nickname,
      headAdd: user.avatar,
      tradingPwd: password && '******',
      bankNumber: card?.number,
      bankName: card?.bankName,
      ...proofOf(account),
    } satisfies MarketAccount),
  )
})

own('/api/bank/bankUpdateQuery', (c, { cardChange }) =>
  ok<MarketCardChange | undefined>(c, cardChange && { id: cardChange.id, auditStatus: cardChange.status }),
)

own('/api/bank/bankUpdateLog', (c, { cardChange }) => {
  if (!cardChange || cardChange.id !== String(form(c).id)) return refuse(c, '申请记录不存在')
  const { at, status, reason, before, after } = cardChange
  return ok(
    c,
    c.var.cipher.seal({
      createTime: timeText(at),
      auditStatus: status,
      auditReason: reason,
      bankBefore: before.bankName,
      openBankAddBefore: before.branch,
      bankNumberBefore: before.number,
      bank: after.bankName,
      openBankAdd: after.branch,
      bankNumber: after.number,
    } satisfies MarketCardReview),
  )
})
