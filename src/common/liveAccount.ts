import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { bindApi } from './api/endpoint'
import { liveApi } from './api/live'
import { liveAccountsApi } from './api/liveAccounts'
import type { Services } from './services'
import { getStored, setStored } from './stored'
import type { LiveAccount, LiveAccountInfo } from './user'

/**
 * Live rooms and short videos know a user of the mall by an account and a token of their own. The mall's sign-in
 * is exchanged for them before such a page opens, and the result serves for an hour.
 */
declare module './stored' {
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

const nobody = { accessToken: '', userId: '', phone: '', accountId: '', accountName: '', accountAvatar: '' }

/** Adds to the live account of the signed-in user, unless another has signed in since the question was asked. */
function keep(userId: string, found: Partial<LiveAccount>) {
  const user = getStored('userInfo')
  if (!user || user.userId !== userId) return undefined
  const dream: LiveAccount = { ...nobody, ...user.dream, ...found }
  setStored('userInfo', { ...user, dream })
  setStored('accessToken', dream.accessToken)
  if (dream.accountId) setStored('accountId', dream.accountId)
  return dream
}

const named = ({ accountId, accountName, accountAvatar }: LiveAccountInfo) => ({
  accountId,
  accountName,
  accountAvatar,
})

async function exchange(services: Services) {
  const user = getStored('userInfo')
  if (!user) return undefined
  const reply = await bindApi(liveAccountsApi, services).vrelTokenLogin({
    token: user.token.replace(/^Bearer /, ''),
  })
  if (reply && !reply.data) void toast('用户信息获取失败')
  if (!reply?.data) return undefined
  const { accountInfo } = reply.data
  return keep(user.userId, { ...reply.data, ...(accountInfo && named(accountInfo)) })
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
  const info = reply?.data
  if (!info || !keep(user.userId, { ...named(info), accountInfo: info })) return undefined
  setStored('getAccountByInfoCacheTimeStamp', Date.now())
  return info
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
    if (!reply) return
    const { no, ownerId } = reply.data ?? {}
    services.$common.routerJump(
      no ? addressOf('/pages_live_app/live_room', { no, ownerId }) : '/pages_live_app/live_list',
    )
  })
