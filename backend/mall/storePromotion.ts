/*
 * Lets a franchise store look up a shop, invite it, follow its invitations, and see and withdraw
 * its commission. storeOf turns the signed-in user into the store on whose behalf each request
 * acts. Invitations are kept in world.storeInvitations; the balance, the withdrawal list and new
 * withdrawals share the 'commission' wallet in world.book, which belongs to the store's id and not
 * to the user's.
 */
import type {
  InvitableShop,
  PromotionWallet,
  PromotionWithdrawal,
  ShopInvitation,
  ShopSearch,
} from '../../src/common/api/storePromotion'
import { accepts, count } from '../accepts'
import { timeText } from '../dates'
import { balanceOf, withdrawalStates, type Withdrawal } from '../records/book'
import { isOpen, shopAddress } from '../records/catalogue/shops'
import { type Call, form, json, mall, ok, once, recordsPage, refuse, signedIn } from '../servers'
import { storeOf } from './ordering'

/** Franchise stores invite other shops, earn a share of their sales, and withdraw it. */

const onlyStores = '仅加盟店可以邀请店铺'

mall.post('/api/shop/promote/getShop', json, signedIn, (c) => {
  if (!storeOf(c)) return refuse(c, onlyStores)
  const { shops, storeInvitations } = c.var.world
  const { shopId, shopName, realName, userId, registerPhone } = form<ShopSearch>(c)
  // The first shop that fits ends the search, so the reply holds one shop at most.
  for (const shop of shops.all) {
    const { userId: ownerId, phone } = storeInvitations.registrationOf(shop)
    const conditions = [
      [registerPhone, phone],
      [shopId, shop.id],
      [shopName, shop.name],
      [realName, shop.realName],
      [userId, ownerId],
    ]
    // registerPhone is required, while the other fields count only if sent. Each sent value must
    // equal the shop's in full: the right phone with a different shopName skips the shop. String
    // lets a userId sent as the number 12 match '12'.
    if (
      !registerPhone ||
      !isOpen(shop) ||
      conditions.some(([sent, actual]) => sent && String(sent) !== actual)
    )
      continue
    return ok<InvitableShop>(c, {
      id: shop.id,
      name: shop.name,
      realName: shop.realName,
      ownerId,
      registerPhone: phone,
      address: shopAddress(shop),
    })
  }
  return refuse(c, '未查询到符合条件的店铺')
})

mall.post('/api/shop/promote/invitation', json, signedIn, (c) => {
  const { shops, storeInvitations } = c.var.world
  const store = storeOf(c)
  const shop = shops.byId(form(c).shopId)
  if (!store) return refuse(c, onlyStores)
  if (!shop || !isOpen(shop)) return refuse(c, '店铺不存在或已停业')
  // A text returned by invite is the reason for refusing and goes to the user unchanged.
  const invitation = storeInvitations.invite(store.id, shop.id)
  return typeof invitation === 'string' ? refuse(c, invitation) : ok(c)
})

/**
 * Unanswered invitations have no entry here and go out as 0.
 */
const reviewStatus = { bound: 1, declined: 2 }

mall.post('/api/shop/promote/pageInvitation', json, signedIn, (c) => {
  const { shops, storeInvitations } = c.var.world
  const { pageNo, pageSize, status } = form<{ pageNo: number; pageSize: number; status: number }>(c)
  const store = storeOf(c)
  // Status 1 keeps bound invitations, any other value keeps unanswered and declined ones together,
  // and no status keeps all.
  const own = storeInvitations.all.filter(
    ({ storeId, answer }) =>
      storeId === store?.id && (status === undefined || (answer === 'bound') === (Number(status) === 1)),
  )
  const rows = own.map(({ id, shopId, answer }): ShopInvitation => {
    // Relies on the shop of every invitation still being in world.shops; a missing one would make
    // the whole request throw.
    const shop = shops.byId(shopId)!
    return {
      id,
      shopId,
      shopName: shop.name,
      contactPhone: storeInvitations.registrationOf(shop).phone,
      address: shopAddress(shop),
      reviewStatus: answer ? reviewStatus[answer] : 0,
    }
  })
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

const entriesOf = (c: Call) => c.var.world.book.of(storeOf(c)?.id ?? '', 'commission')

mall.post('/api/wallet/invitation/getOmryScoreWallet', json, signedIn, (c) => {
  const { available, held, frozen, total } = balanceOf(entriesOf(c))
  return ok<PromotionWallet>(c, {
    availableBalance: available,
    totalAmount: total,
    notWithdrawAmount: held,
    freezeBalance: frozen,
  })
})

/**
 * Without endedAt the status is 0, whatever the state. Once ended, paid gives 1 and every other
 * outcome 2.
 */
function statusOf({ state, endedAt }: Withdrawal) {
  if (!endedAt) return 0
  return state === withdrawalStates.paid ? 1 : 2
}

mall.post('/api/wallet/promote/pageWithdraw', json, signedIn, (c) => {
  const { book } = c.var.world
  const { pageNo, pageSize } = form(c)
  // filter returns a new array, so sorting it newest first leaves the book's own order alone. The
  // sign of the amount is turned: a stored -50 is shown as 50.
  const rows = book.withdrawals
    .filter(({ owner, wallet }) => wallet === 'commission' && owner === storeOf(c)?.id)
    .sort((a, b) => b.at - a.at)
    .map((withdrawal): PromotionWithdrawal => ({
      id: withdrawal.id,
      withdrawMoney: -withdrawal.amount,
      createdTime: timeText(withdrawal.at),
      status: statusOf(withdrawal),
      withdrawRemark: withdrawal.reason,
    }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

mall.post(
  '/api/wallet/promote/withdraw',
  json,
  signedIn,
  accepts<{ money: number }>({ money: count }),
  once,
  (c) => {
    const { user, world } = c.var
    const store = storeOf(c)
    if (!store) return refuse(c, '仅加盟店可以提取货款')
    if (!world.bankCards.of(user)) return refuse(c, '您还未绑定银行卡，暂不可提现')
    // This step changes the book, so it follows the checks for a store and a bank card. A text in
    // return is the reason for refusing.
    const withdrawal = world.book.withdraw({
      owner: store.id,
      wallet: 'commission',
      amount: Number(form(c).money),
    })
    return typeof withdrawal === 'string' ? refuse(c, withdrawal) : ok(c, null, '申请提交成功，请等待审核')
  },
)
