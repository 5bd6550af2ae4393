import { isSignedIn, currentUser, type LiveAccount, type LiveAccountInfo, type UserInfo } from './user'
import { signInFirst } from './loginNavigation'
import { loginExpired, type ApiResponse, type Refusal } from '../reply'
import { callPortal } from '../requests/callPortal'
import { dropStored, getStored, setStored } from '../stored'

/**
 * Live rooms and short videos use their own accounts and tokens. The app receives them in exchange for the mall's
 * sign-in. Pages declared as `live` load the account when they open, and requests to the portal renew it when it
 * expires.
 */
declare module '../stored' {
  interface Stored {
    /** When the live account was last exchanged, in ms since 1970. */
    geTvrelTokenUserInfoCacheTimeStamp: number
    /** Details of an anchor's own account, as last loaded by the anchor pages. */
    anchorInfo: LiveAccountInfo
  }
}

/** The signed-in user's live account, if the phone has it. */
export const liveAccount = () => currentUser()?.dream

/** Loads the live account when it is missing or older than an hour, since its name and type may have changed. */
export async function findLiveAccount(): ApiResponse<LiveAccount> {
  const user = currentUser()
  const at = Number(getStored('geTvrelTokenUserInfoCacheTimeStamp'))
  const isFresh = user?.dream?.phone === user?.phone && Date.now() - at < 3_600_000
  if (user?.dream && isFresh) return { success: true, code: 200, message: '', data: user.dream }
  return exchangeLiveAccount()
}

let running: { token: string; answer: ApiResponse<LiveAccount> } | undefined

/** Exchanges the mall's sign-in for a live account, once for all concurrent callers. */
export async function exchangeLiveAccount() {
  if (!isSignedIn()) return refusal(signInFirst, loginExpired)
  const token = getStored('token')
  if (running?.token !== token) {
    const answer = exchange(token).finally(() => {
      if (running?.answer === answer) running = undefined
    })
    running = { token, answer }
  }
  return running.answer
}

async function exchange(token: string): ApiResponse<LiveAccount> {
  const reply = await callPortal<LiveAccount | null>(
    '/portal/accountLogin/vrelTokenLogin',
    'POST',
    { token: token.replace(/^Bearer /, '') },
    { withAuth: false, timeout: 6_000 },
  )
  const user = currentUser()
  // Another user may have signed in since.
  if (!user || getStored('token') !== token) return undefined
  if (!reply) return undefined
  const { data: answer } = reply
  if (!answer.success) return answer
  const exchanged = answer.data
  let info = exchanged?.accountInfo
  if (exchanged && !info) {
    const lookup = await findAccountInfo(exchanged, user)
    if (!lookup || getStored('token') !== token) return undefined
    if (!lookup.data.success) return lookup.data
    info = lookup.data.data ?? undefined
  }
  if (!exchanged || !info?.accountId) {
    setStored('userInfo', { ...user, dream: undefined })
    dropStored('accessToken', 'accountId')
    return refusal('用户信息获取失败')
  }
  const { accountId, accountName, accountAvatar } = info
  const account = { ...exchanged, accountId, accountName, accountAvatar }
  setStored('userInfo', { ...user, dream: account })
  setStored('accessToken', account.accessToken)
  setStored('accountId', accountId)
  setStored('geTvrelTokenUserInfoCacheTimeStamp', Date.now())
  return { ...answer, data: account }
}

/** Looks the account up when the portal's sign-in response lacks it. */
const findAccountInfo = (account: LiveAccount, { userId: id, phone }: UserInfo) =>
  callPortal<LiveAccountInfo | null>(
    '/portal/accountInfo/getAccountByUser',
    'POST',
    { userId: account.userId, kelvoUserId: account.kelvoUserId, id, phone },
    { account },
  )

const refusal = (message: string, code = 500): Refusal => ({ success: false, code, message })
