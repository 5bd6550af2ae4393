import { registerPlugin } from '@capacitor/core'
import { simulatedBy } from './simulated/standIn'

/** Ways to sign in that a phone may have, each by an account of its owner with somebody else. */
export type AccountWay = 'weChat' | 'apple' | 'carrier'

export interface WeChatAccount {
  openId: string
  nickname: string
  avatar: string
}
export interface AppleAccount {
  userId: string
  identityToken: string
}
/** Proves to the server which number the phone has. */
export interface CarrierAccount {
  accessToken: string
  openId: string
}

/** The carrier shows a page of its own; this much of it is the app's. */
export interface CarrierPage {
  colour: string
  /** The web page of the terms that the person accepts there. */
  terms: string
}

/** Neither an account nor `cancelled`: it has failed. */
type Asked<Account> = Promise<{ account?: Account; cancelled?: boolean }>

/** An app brings it as a plugin of its own (docs/phone.md). */
export interface AccountsPlugin {
  /** WeChat is installed, Apple signs people in here, the carrier knows the phone's number. */
  listWays(): Promise<{ ways: AccountWay[] }>
  askWeChat(): Asked<WeChatAccount>
  askApple(): Asked<AppleAccount>
  askCarrier(page: CarrierPage): Asked<CarrierAccount>
}

const accounts = /* @__PURE__ */ registerPlugin<AccountsPlugin>('Accounts', {
  web: simulatedBy(async () => (await import('./simulated/accounts')).simulatedAccounts),
})

export async function accountWays(): Promise<AccountWay[]> {
  try {
    return (await accounts.listWays()).ways
  } catch {
    // A browser before real servers, or a build without the plugin.
    return []
  }
}

async function outcomeOf<Account>(asked: Asked<Account>) {
  try {
    const { account, cancelled } = await asked
    return account ?? (cancelled ? 'cancelled' : 'failed')
  } catch (error) {
    console.warn(error)
    return 'failed'
  }
}

/** Each asks the person to let the app in, and gives his account. */
export const askWeChatAccount = () => outcomeOf(accounts.askWeChat())
export const askAppleAccount = () => outcomeOf(accounts.askApple())
export const askCarrierAccount = (page: CarrierPage) => outcomeOf(accounts.askCarrier(page))
