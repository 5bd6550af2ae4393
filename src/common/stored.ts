import { readStored, removeStored, store, storedKeys } from '@/kit'
import type { MealCouponUser } from './requests/mealCoupon'
import type { UserInfo } from './signIn/user'

/**
 * What the app keeps on the phone, by key. An area adds its own keys beside the code that owns them:
 * `declare module '@/common/stored' { interface Stored { draft: Draft } }`
 *
 * All of it is the person's: it goes when he signs out, and when somebody else signs in. Only what `ofThePhone` names
 * stays.
 */
export interface Stored {
  /** The sign-in of the mall: its user, its token exactly as the login reply gave it, and a flag. */
  userInfo: UserInfo
  token: string
  isLogin: boolean
  /** Sign-ins of the other servers. */
  promotionToken: string
  syToken: string
  userMealCouponInfo: MealCouponUser
  accessToken: string
  accountId: string
  /** Who was signed in last, the keys of what he has stored, and an id below those of the pages opened since he left. */
  former: { userId: string; keys: string[]; left: number }
  /** Where login leads back to; used up by the login page. */
  sourceRouteObj: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  /** Consent to the privacy policy. */
  privacy_agreed: boolean
  /** The clipboard has been explained. */
  Clipboard: boolean
  /** The version that most pages wait for. Set only for a release that must not be put off. */
  appVersonName: string
  /** Registration of this phone for push messages. */
  registrationID: string
  /** The granted changes of his bank cards, in the mall and in the promotion market, that the user has read about. */
  TavixBankAudit: string
  bankAudit: string
  /** HTML that the rich-text page shows. */
  richText: string
}

/** Reads a value; the empty text when nothing is stored. */
export const getStored = <Key extends keyof Stored>(key: Key) => readStored(key) as Stored[Key] | ''

export const setStored = <Key extends keyof Stored>(key: Key, value: Stored[Key]) => store(key, value)

export const dropStored = (...keys: (keyof Stored)[]) => {
  for (const key of keys) removeStored(key)
}

/** What stays for whoever uses the phone. */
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
  'resources',
  'themeSkin',
  'skin',
  'location',
  'homeShown',
  'hasCalledGetadpopup',
  'AppLoginCode',
  // Money that has been paid would be lost with them, or paid twice.
  'receipts',
  'payments',
  // What a sign-in needs
  'accountArray',
  'former',
  'sourceRouteObj',
  'shareLiveParams',
  'visitorLiveParams',
  'weChatState',
  // Everybody's, each under his id, and so are the drafts of videos
  'drafts',
  'publishGoodsForm',
] satisfies (keyof Stored | 'playedPhone' | 'resources')[]

export const personalKeys = () =>
  storedKeys().filter((key) => !ofThePhone.includes(key) && !key.endsWith('draftList'))
