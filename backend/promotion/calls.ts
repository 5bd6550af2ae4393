import { form, once, promotion, promotionSignedIn, refuse, type Call, type Middleware } from '../servers'
import type { Account } from './accounts'
import { marketOf } from './marketOf'

type Answer = (c: Call, account: Account) => Response

/** Fields that may contain the user's account id. Purchases also contain the seller's. */
const names = ['userId', 'user_id', 'delistingUserId', 'listingUserId'] as const

const named = (c: Call) => {
  const body = form<Record<string, unknown>>(c)
  const name = names.find((each) => body[each] !== undefined)
  return name && String(body[name])
}

/** Handles a request of a market account. Only the owner's sign-in is accepted. */
export function own(path: string, answer: Answer): void
export function own(path: string, fields: Middleware, answer: Answer): void
export function own(path: string, fields: Middleware, check: Middleware, answer: Answer): void
export function own(path: string, ...handlers: (Middleware | Answer)[]) {
  const answer = handlers.pop() as Answer
  promotion.post(path, promotionSignedIn, ...(handlers as Middleware[]), once, (c) => {
    const account = marketOf(c.var.world).accounts.of(c.var.user)
    return [undefined, account.id].includes(named(c)) ? answer(c, account) : refuse(c, '无权操作该账号')
  })
}

/** Paths with "/common" carry no sign-in, so they act for the account that they name. */
export const open = (path: string, answer: Answer) =>
  promotion.post(path, once, (c) => {
    const account = marketOf(c.var.world).accounts.byId(named(c))
    return account ? answer(c, account) : refuse(c, '账号不存在')
  })

export const isUploaded = (c: Call, address = '') => c.var.world.uploads.has(address.split('/').at(-1)!)
