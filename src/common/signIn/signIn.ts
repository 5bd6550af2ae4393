import { addressOf, resetPages, stack, toast } from '@/kit'
import { bindApi } from '../api/endpoint'
import { signInApi } from '../api/signIn'
import { $encryptParamsText, tryDecrypt } from '../cipher'
import { acceptInvitation } from '../sharing/invitation'
import { isLoginPage, isSignedIn } from '../navigation'
import type { ApiEnvelope } from '../reply'
import { saveAccount, updateSavedAccount } from './savedAccounts'
import type { Services } from '../services'
import { dropStored, getStored, setStored } from '../stored'
import { bindPush } from './bindPush'
import { currentUser, type UserInfo } from './user'

declare module '../stored' {
  interface Stored {
    /** A shared live room that waits for its viewer to sign in: the query of its page. */
    shareLiveParams: Record<string, string>
    visitorLiveParams: Record<string, string>
  }
}

/** Forgets who was signed in. A guest keeps the goods that he has chosen: he signs in to buy them. */
export function forgetUser({ $store }: Services) {
  const goods = !isSignedIn() && getStored('skuData')
  $store.unLogin()
  if (goods) setStored('skuData', goods)
}

/** Who signs out by himself leaves nothing, not even the forms that he has begun: they tell where his papers are. */
export function signOut(services: Services) {
  forgetUser(services)
  const { userId } = getStored('former') || { userId: '' }
  for (const key of ['drafts', 'publishGoodsForm'] as const) {
    const others = Object.entries(getStored(key) || {}).filter(([name]) => !name.startsWith(`${userId}:`))
    setStored(key, Object.fromEntries(others))
  }
  services.$store.forgetFormer()
}

/** Asks the mall to let somebody in by his password. */
export async function signInByPassword(
  services: Services,
  phone: string,
  password: string,
): Promise<ApiEnvelope<UserInfo> | undefined> {
  const reply = await bindApi(signInApi, services).passwordLogin({
    phone: $encryptParamsText(phone),
    pwd: $encryptParamsText(password),
  })
  if (!reply?.success) return reply
  const user = tryDecrypt(reply.data)
  return user
    ? { ...reply, data: user }
    : { code: reply.code, success: false, message: '登录失败，请稍后再试' }
}

/**
 * The last step of every way to sign in: stores the user and opens the next page. With `credentials` the user can
 * later switch back to this account. Does nothing when the login page has been closed in the meantime.
 */
export async function signIn(
  services: Services,
  user: UserInfo,
  credentials?: { phone: string; password: string },
) {
  if (!stack.some(isLoginPage)) return
  if (credentials) void saveAccount(user, credentials.phone, credentials.password)
  saveSignIn(services, user)
  void toast('登录成功')
  await routeAfterLogin(services)
}

/** Keeps the user that the mall has let in. Nothing stays of another who was here before, on no page. */
export function saveSignIn(services: Services, user: UserInfo) {
  forgetUser(services)
  const former = getStored('former')
  if (former && former.userId !== user.userId) {
    services.$store.forgetFormer()
    void resetPages(former.left)
  }
  setStored('userInfo', user)
  setStored('token', user.token)
  setStored('isLogin', true)
  services.$store.login()
  void bindPush(services)
}

/** The user has a new name or picture: every page shows it. */
export function changeUser({ $store }: Services, change: Partial<UserInfo>) {
  const user = currentUser()
  if (!user) return
  setStored('userInfo', { ...user, ...change })
  updateSavedAccount({ ...user, ...change })
  $store.login()
}

/** Leads on after any sign-in: to the page that asked for it, else to the home tab. */
export async function routeAfterLogin(services: Services) {
  const { $common } = services
  void acceptInvitation(services)
  if ($common.resume()) return
  const source = getStored('sourceRouteObj')
  const sharedRoom = getStored('shareLiveParams')
  if (source) {
    dropStored('sourceRouteObj')
    // The login page does not stay below: whoever went back to it would be signed out.
    $common.routerJump(source.url, source.type === 'navigateTo' ? 'redirectTo' : source.type)
  } else if (sharedRoom) {
    // What a guest sees of it does not stay below.
    $common.routerJump(addressOf('/pages_live_wx/index', sharedRoom), 'reLaunch')
  } else {
    $common.routerJump('/pages/home', 'switchTab')
  }
}
