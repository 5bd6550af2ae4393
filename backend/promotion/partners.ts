/*
 * Serves the market user's accounts at payment partners: the cloud balance kept in the world's
 * book, and the account for goods money, which is just a flag on the user's account. A deposit
 * starts from the member id given out here, is recognised by that id when the bill is looked up,
 * and is written to the book on success. The partner's page sets the flag that the account request
 * reports.
 */
import { oneOf, unused } from '../accepts'
import { yuan } from '../money'
import { balanceOf } from '../records/book'
import { ok } from '../servers'
import { addBills } from '../switches/payments'
import { switches } from '../switches/page'
import type { Account } from './accounts'
import { open, own } from './calls'
import { marketOf } from './marketOf'

/** Accounts of market users at its partners: one for payments, and one that receives goods money. */

/** The member id at the payment partner's cashier. */
const memberOf = ({ id }: Account) => `YH${id}`

own('/api/sd/getMemberBalance', (c, { id, verified }) => {
  const { available } = balanceOf(c.var.world.book.of(id, 'cloud'))
  return ok(c, { balance: yuan(available), isPayChannel: verified })
})
own('/api/sd/getMemberPage', unused({ paymentChannel: oneOf(21) }), (c, account) =>
  ok(c, { memberId: memberOf(account) }),
)

// Recognises a deposit by the member id, such as YH12 for account 12, occurring in what was handed
// over. The amount is fixed at 100,000 fen, or 1,000 yuan.
addBills((world, handed) => {
  const account = marketOf(world).accounts.all.find((each) => handed.includes(memberOf(each)))
  const amount = 1000_00
  return (
    account && {
      title: '云账户充值',
      amount: yuan(amount),
      // Only a successful payment writes to the book; otherwise the balance stays as it is.
      settle(result) {
        if (result === 'success')
          world.book.write({ owner: account.id, wallet: 'cloud', kind: 'deposit', amount })
      },
    }
  )
})

/**
 * The path is absolute, so only the origin of the request's address is kept and its own path and
 * query are dropped.
 */
const pageOf = (url: string, { id }: Account) => new URL(`/switches/partnerAccount?id=${id}`, url).href

open('/api/common/ky/walletBalanceEnquiry', (c) =>
  ok(c, { jsonObject: { amount: '0.00' }, isPayChannel: true }),
)
open('/api/common/ky/walletPersonalCenter', (c, account) =>
  ok(c, { isPayChannel: account.verified, url: pageOf(c.req.url, account) }),
)
own('/api/ky/isOpenAccount', (c, account) =>
  ok(c, { openAccount: account.hasPartner, url: pageOf(c.req.url, account) }),
)

/** The partner's own page for opening an account. */
switches.on(['GET', 'POST'], '/partnerAccount', (c) => {
  const account = marketOf(c.var.world).accounts.byId(c.req.query('id'))
  // The form has no action, so it posts to the same address and the id stays in the query. A GET
  // only shows the current state, and an unknown id shows the page of an unopened account.
  if (account && c.req.method === 'POST') account.hasPartner = true
  return c.html(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>货款账户</title><body style="margin:0;padding:48px 24px;font:16px/1.6 system-ui,sans-serif;text-align:center">
<small>合作银行（模拟）</small>${
    account?.hasPartner
      ? '<p style="font-size:32px;font-weight:600">¥0.00</p><p>货款账户已开通</p>'
      : `<p>您还没有开通货款账户</p><form method="post"><button style="padding:10px 32px;border:0;border-radius:24px;background:#1d6ff2;color:#fff;font:inherit">开通账户</button></form>`
  }`)
})
