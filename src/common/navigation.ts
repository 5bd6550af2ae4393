import { navigateBack, openPage, readAddress, stack, toast, topPage, type OpenMethod } from '@/kit'
import type { RunningVersion } from './settings'
import { dropStored, getStored, setStored, type Stored } from './stored'
import { isVersionNewer } from './versions'

/** A page whose address holds one of these texts needs a signed-in user. */
const loginRequiredPattern = new RegExp(
  [
    '/pages/shopCart',
    '/pages_aprilEdition/',
    '/pages_document/live/',
    '/pages_document/livePlaypu/',
    '/pages_document/kelvoH5/',
    '/pages_service/promotion',
    '/pages/subPackage/home/notices/index',
    '/pages_shop/',
    '/pages_user/',
    '/pages_promotion/index',
    '/pages_promotion/enterpriseDetail',
    '/pages/subPackage/home/shopExperience',
    '/pages/subPackage/mine/countyCoupon',
    '/pages/subPackage/mine/feedBack/index',
    '/pages_coupon/myCoupon',
    '/pages/subPackage/mine/applyToJoin',
    '/pages/subPackage/mine/setting/',
    '/pages/subPackage/mine/share',
    '/pages_service/goodProductsZone/shareOfAllProducts',
    '/pages_service/goodProductsZone/shareOfDesignatedProducts',
  ].join('|'),
)

/** Pages that stay open to a version that must be updated. */
const updateExemptPaths = [
  '/',
  '/pages/guideAd',
  '/pages/home',
  '/pages/index',
  '/pages/seeding',
  '/pages/shopCart',
  '/pages_login/index',
  '/pages_login/agree',
  '/pages_login/byTelAndPsd',
  '/pages_login/codelogin',
  '/pages_login/retrieve',
]

const loginPage = '/pages_login/index'
/** How long a text stands before the page behind it changes. */
const readingTime = 2000

export interface JumpOptions {
  /** Records for the page. They travel in memory: an address holds only what a link may hold. */
  data?: unknown
  /** Called when the navigation has ended, whether the page opened or not. */
  complete?: () => void
}

export interface LoginPrompt {
  text?: string
  /** Where login leads back to. Without it, login leads to the home tab. */
  returnTo?: Stored['sourceRouteObj']
}

export const isSignedIn = () => Boolean((getStored('userInfo') || undefined)?.userId)

const pathOf = (address: string) => address.split('?')[0]!

export type Navigation = ReturnType<typeof createNavigation>

/** Opens pages for one script context: one navigation at a time, behind the version gate and the login gate. */
export function createNavigation(running: RunningVersion) {
  let current: Promise<unknown> | undefined
  let loginTimer: ReturnType<typeof setTimeout> | undefined

  async function go(address: string, method: OpenMethod, { data, complete }: JumpOptions = {}) {
    const opening = openPage(address, method, data)
    current = opening
    try {
      await opening
    } finally {
      current = undefined
      complete?.()
    }
  }

  /** Gives "update" when the app must be updated first: the caller then offers the update. */
  function routerJump(address: string, method: OpenMethod = 'navigateTo', options?: JumpOptions) {
    clearTimeout(loginTimer)
    const { path } = readAddress(address, topPage()?.route.path)
    if (isVersionNewer(getStored('appVersonName'), running.SDKVN) && !updateExemptPaths.includes(path))
      return 'update'
    if (loginRequiredPattern.test(path) && !isSignedIn()) {
      void requireLogin({ returnTo: { type: method, url: address } })
      return
    }
    if (!current) void go(address, method, options)
  }

  /** Says that the person must sign in, and leads there if he has not gone elsewhere meanwhile. */
  async function requireLogin({ text = '还未登录哦,请先登录!', returnTo }: LoginPrompt = {}) {
    const asking = topPage()
    await toast(text, { duration: readingTime })
    clearTimeout(loginTimer)
    loginTimer = setTimeout(() => {
      if (topPage() !== asking || isSignedIn()) return
      if (returnTo) setStored('sourceRouteObj', returnTo)
      else dropStored('sourceRouteObj')
      void go(loginPage, 'redirectTo')
    }, readingTime)
  }

  /** After a server has ended the sign-in. Several replies may say so: login opens once. */
  async function signInAgain(method: 'navigateTo' | 'redirectTo' = 'redirectTo') {
    await current
    if (topPage()?.route.path !== loginPage) await go(`${loginPage}?token=1`, method)
  }

  /** Goes back to a page of the stack instead of opening it again. */
  function repages(address: string, method: OpenMethod = 'navigateTo') {
    const found = stack.findLastIndex((page) => page.route.path === pathOf(address))
    if (found < 0) routerJump(address, method)
    else void navigateBack(stack.length - 1 - found)
  }

  /** Leaves a page that may be the only one. */
  function backOrHome(home = '/pages/home') {
    if (stack.length === 1) void openPage(home, 'reLaunch')
    else void navigateBack()
  }

  return { routerJump, repages, backOrHome, requireLogin, signInAgain, guid }
}

const digits = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

/** A random identifier; with a length of 0, in the form of a UUID. */
export function guid(length = 32, startWithU = true, radix = 62) {
  const letter = (choice: string) => choice[Math.floor(Math.random() * choice.length)]!
  const text = length
    ? Array.from({ length }, () => letter(digits.slice(0, radix))).join('')
    : 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
        letter(place === 'y' ? '89AB' : digits.slice(0, 16)),
      )
  return startWithU ? `u${text.slice(1)}` : text
}
