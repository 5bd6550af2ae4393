import { readStored, removeStored, store, storedKeys } from '@/kit'

/**
 * Data that the app stores on the phone, by key. An area declares its own keys beside the code that owns them: `declare
 * module '@/common/stored' { interface Stored { draft: Draft } }`
 *
 * All data belongs to the user and is removed when they sign out or another user signs in, except for the keys in
 * `ofThePhone`.
 */
export interface Stored {
  /** The mall's token, exactly as the server sent it, and whether a user is signed in. */
  token: string
  isLogin: boolean
  /** Tokens of the other servers. */
  promotionToken: string
  syToken: string
  accessToken: string
  accountId: string
  /** The last signed-in user, the keys of their stored data, and the highest page id at the time they left. */
  former: { userId: string; keys: string[]; left: number }
  /** Where to continue after the login page, which removes it. */
  sourceRouteObj: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  /** Consent to the privacy policy. */
  privacy_agreed: boolean
  /** Whether the use of the clipboard has been explained. */
  Clipboard: boolean
  /** The minimum version for most pages. Set only for mandatory updates. */
  appVersonName: string
  /** This phone's id at the push service. */
  registrationID: string
  /** Approved changes of the user's bank cards, in the mall and the promotion market, whose notice has been read. */
  TavixBankAudit: string
  bankAudit: string
  /** HTML for the rich-text page. */
  richText: string
}

/** Reads a value; an empty text when nothing is stored. */
export const getStored = <Key extends keyof Stored>(key: Key) => readStored(key) as Stored[Key] | ''

export const setStored = <Key extends keyof Stored>(key: Key, value: Stored[Key]) => store(key, value)

export const dropStored = (...keys: (keyof Stored)[]) => {
  for (const key of keys) removeStored(key)
}

/**
 * The user's sign-ins at all servers. They are removed with every sign-out, even if the same user returns. An app keeps
 * them in the phone's key store.
 */
export const signInKeys = [
  'isLogin',
  'token',
  'userInfo',
  // Other servers
  'promotionToken',
  'syToken',
  'user',
  'userMealCouponInfo',
  'accessToken',
  'accountId',
  'geTvrelTokenUserInfoCacheTimeStamp',
  'anchorInfo',
]

/** Where to continue after a sign-in. Several tabs of a browser may be waiting for one. */
export const tabKeys = ['sourceRouteObj', 'shareLiveParams'] satisfies (keyof Stored)[]

/** Keys that stay when another user signs in. */
const ofThePhone: string[] = [
  'privacy_agreed',
  'Clipboard',
  'plaste',
  'registrationID',
  'notificationsDeclined',
  'messageSwitchStatus',
  'appVersonName',
  'versionCode',
  'playedPhone',
  'microphoneAllowed',
  'resources',
  'themeSkin',
  'skin',
  'location',
  'homeShown',
  'hasCalledGetadpopup',
  'AppLoginCode',
  // Needed to complete payments: without them, money could be lost or paid twice.
  'receipts',
  'payments',
  'sentRequests',
  'placedOrders',
  'orderIds',
  'scannedSales',
  // Needed for signing in
  'accountArray',
  'former',
  ...tabKeys,
  'visitorLiveParams',
  'weChatState',
  // Stored by user id, like the drafts of videos
  'drafts',
  'publishGoodsForm',
] satisfies (keyof Stored | 'playedPhone' | 'microphoneAllowed' | 'resources')[]

export const personalKeys = () =>
  storedKeys().filter((key) => !ofThePhone.includes(key) && !key.endsWith('draftList'))
