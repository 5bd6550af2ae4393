/*
 * Exchanges a sign-in at the mall for one at the restaurants' server, which issues its own token
 * and shows the user under a prefixed id.
 */
import type { MealCouponUser } from '../../src/common/requests/mealCoupon'
import { form, meal, ok, refuse, type Call } from '../servers'
import type { User } from '../records/users'

/** The restaurants' server has its own user ids. */
export const idOf = ({ userId }: User) => `66${userId}`
/**
 * Compares ids as text, so 661001 finds user 1001 whether it arrives as a number or a string.
 */
export const userWithId = ({ var: { world } }: Call, id: unknown) =>
  world.users.all.find((user) => idOf(user) === String(id))

meal.post('/pwdLogin/1', (c) => {
  const { phone, vrelToken } = form(c)
  const { users, mealSignIns } = c.var.world
  const user = users.byToken(vrelToken)
  // The phone must belong to the token's user; a valid token with another number is refused.
  if (!user || user.phone !== phone) return refuse(c, '商城登录已失效，请重新登录')
  return ok(c, {
    token: mealSignIns.issue(user),
    id: idOf(user),
    phone: user.phone,
    avatar: user.avatar,
    nickName: user.nickname,
  } satisfies MealCouponUser)
})
