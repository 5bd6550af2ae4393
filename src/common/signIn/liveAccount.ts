import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { bindApi } from '../api/endpoint'
import { liveApi } from '../api/live'
import { liveAccountsApi } from '../api/liveAccounts'
import type { Services } from '../services'
import { dropStored, getStored, setStored } from '../stored'
import type { LiveAccount, LiveAccountInfo } from './user'

/**
 * Live rooms and short videos know a user of the mall by an account and a token of their own. The mall's sign-in
 * is exchanged for them before such a page opens, and the result serves for an hour.
 */
declare module '../stored' {
  interface Stored {
    /** When the live account was last exchanged, and last looked up, in ms since 1970. */
    geTvrelTokenUserInfoCacheTimeStamp: number
    getAccountByInfoCacheTimeStamp: number
  }
}

const validFor = 3_600_000

function isFresh(stamp: 'geTvrelTokenUserInfoCacheTimeStamp' | 'getAccountByInfoCacheTimeStamp') {
  const user = getStored('userInfo')
  const at = getStored(stamp)
  return Boolean(user && at && user.dream?.phone === user.phone && Date.now() - at < validFor)
}

/**
 * Keeps what the portal knows of the user, and the account that it names for him, if any; unless another has signed
 * in since the question was asked.
 */
function keep(
  userId: string,
  known: Omit<LiveAccount, keyof LiveAccountInfo>,
  info?: LiveAccountInfo | null,
) {
  const user = getStored('userInfo')
  if (!user || user.userId !== userId) return undefined
  const { accountId = '', accountName = '', accountAvatar = '' } = info ?? {}
  const dream: LiveAccount = {
    ...known,
    accountId,
    accountName,
    accountAvatar,
    accountInfo: info ?? undefined,
  }
  setStored('userInfo', { ...user, dream })
  setStored('accessToken', dream.accessToken)
  if (accountId) setStored('accountId', accountId)
  else dropStored('accountId')
  return dream
}

async function exchange(services: Services) {
  const user = getStored('userInfo')
  if (!user) return undefined
  const reply = await bindApi(liveAccountsApi, services).vrelTokenLogin({
    token: user.token.replace(/^Bearer /, ''),
  })
  if (!reply?.success) return undefined
  if (!reply.data) return void toast('用户信息获取失败')
  return keep(user.userId, reply.data, reply.data.accountInfo)
}

async function lookUp(services: Services) {
  const user = getStored('userInfo')
  if (!user || !user.dream) return undefined
  const { userId, kelvoUserId } = user.dream
  const reply = await bindApi(liveAccountsApi, services).getAccountByUser({
    userId,
    id: user.userId,
    phone: user.phone,
    kelvoUserId,
  })
  if (!reply?.success || !keep(user.userId, user.dream, reply.data)) return undefined
  if (reply.data) setStored('getAccountByInfoCacheTimeStamp', Date.now())
  return reply.data ?? undefined
}

/**
 * Opens a page of the live area, or runs what needs the live account. The person must be signed in.
 *
 *   void exchangeLiveToken(app, '/pages_live_app/live_list')
 */
export async function exchangeLiveToken(services: Services, target: string | (() => unknown)) {
  showLoading('加载中...')
  if (!isFresh('geTvrelTokenUserInfoCacheTimeStamp')) {
    const account = await exchange(services)
    if (!account?.accountInfo) return hideLoading()
    setStored('geTvrelTokenUserInfoCacheTimeStamp', Date.now())
  }
  hideLoading()
  if (typeof target === 'string') services.$common.routerJump(target)
  else await target()
}

/** Exchanges anew whatever is stored, and gives what the portal knows of the account now. */
export async function renewLiveAccount(services: Services) {
  showLoading('加载中...')
  const info = (await exchange(services)) && (await lookUp(services))
  hideLoading()
  return info
}

/** Opens the running room of a virtual anchor, or the list of rooms when there is none. */
export const openVirtualRoom = (services: Services) =>
  exchangeLiveToken(services, async () => {
    showLoading('加载中...')
    const known = isFresh('getAccountByInfoCacheTimeStamp') || (await lookUp(services))
    const reply = known ? await bindApi(liveApi, services).getIsRunningVirtualByNo() : undefined
    hideLoading()
    if (!reply?.success) return
    const { no, ownerId } = reply.data ?? {}
    services.$common.routerJump(
      no ? addressOf('/pages_live_app/live_room', { no, ownerId }) : '/pages_live_app/live_list',
    )
  })
