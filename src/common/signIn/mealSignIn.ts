import { ReportedError } from '../reply'
import { mealSignInPath, type MealCouponUser } from '../requests/mealCoupon'
import type { Services } from '../services'
import { setStored } from '../stored'
import { currentUser } from './user'

/** Opens the restaurant area, after signing in to its server. */
export async function openMeals({ mealCouponPost, $common }: Services) {
  const user = currentUser()
  if (!user) return
  try {
    const credentials = { phone: user.phone, vrelToken: user.token }
    const signIn = await mealCouponPost<MealCouponUser>(mealSignInPath, credentials, { showLoading: true })
    setStored('userMealCouponInfo', signIn)
    $common.routerJump('/pages_meal_coupon/home/index')
  } catch (error) {
    if (!(error instanceof ReportedError)) throw error
  }
}
