import {
  addressOf,
  dismissLayers,
  findRoute,
  writeSessionState,
  navigateBack,
  openPage,
  readAddress,
  readSessionState,
  stack,
  toast,
  topPage,
  type OpenMethod,
  type Page,
} from '@/kit'
import { appConfig } from './settings'
import { currentUser } from './signIn/user'
import { dropStored, getStored, setStored, type Stored } from './stored'
import { isVersionNewer } from './versions'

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
export const signInFirst = '还未登录哦,请先登录!'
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

export const isSignedIn = () => Boolean(currentUser()?.userId)

export const isLoginPage = (page: Page | undefined) => page?.route.path.startsWith('/pages_login/') === true

let offerUpdate = () => {}

/** What offers the newer version whenever a page waits for it. */
export const onUpdateNeeded = (run: () => void) => void (offerUpdate = run)

/** The page that waits below login, which leads back there. A tab may have been opened anew meanwhile. */
const waiting = () => readSessionState('waiting')
const setWaiting = (page?: Page) => writeSessionState('waiting', page && markOf(page))
const markOf = ({ id, route }: Page) => (route.isTab ? route.path : id)

export type Navigation = ReturnType<typeof createNavigation>

/** Opens pages: one at a time, behind the version gate and the login gate. */
export function createNavigation(running: { SDKVN: string } = appConfig) {
  let current: Promise<unknown> | undefined
  /** Rises with each way that the person takes: only the last one leads on. */
  let ways = 0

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

  /** Gives "update" when the app must be updated first, which is then offered. */
  function routerJump(address: string, method: OpenMethod = 'navigateTo', options?: JumpOptions) {
    ways++
    const { path, query } = readAddress(address, topPage()?.route.path)
    if (isVersionNewer(getStored('appVersonName'), running.SDKVN) && !updateExemptPaths.includes(path)) {
      offerUpdate()
      return 'update'
    }
    if (findRoute(path)?.signIn && !isSignedIn()) {
      void requireLogin({ returnTo: { type: method, url: addressOf(path, query) } })
      return
    }
    if (!current) void go(address, method, options)
  }

  /** Where a link to this address begins: before a page that needs a signed-in user stands login, which leads on. */
  function entranceOf(address: string) {
    const { path, query } = readAddress(address)
    if (!findRoute(path)?.signIn || isSignedIn()) return address
    setStored('sourceRouteObj', { type: 'redirectTo', url: addressOf(path, query) })
    return loginPage
  }

  /**
   * Says that the person must sign in, and leads there if he has not gone elsewhere meanwhile. Lasts until then, so that
   * nothing comes between.
   */
  async function requireLogin({ text = signInFirst, returnTo }: LoginPrompt = {}) {
    const asking = topPage()
    const way = ++ways
    setWaiting()
    await toast(text, { duration: readingTime })
    await new Promise((done) => setTimeout(done, readingTime))
    if (way !== ways || topPage() !== asking || isSignedIn()) return
    // Who closes login again is where he was.
    if (returnTo?.url === asking?.address) return signIn()
    if (returnTo) setStored('sourceRouteObj', returnTo)
    else dropStored('sourceRouteObj')
    await go(loginPage, returnTo ? 'navigateTo' : 'redirectTo')
  }

  /**
   * The mall has ended the sign-in of this token. Login opens above the page, which keeps what has been typed
   * there; once, however many replies say so, and not for a late reply to somebody who has signed in anew.
   */
  async function signInAgain(token: string) {
    while (current) await current
    if (getStored('token') === token) await signIn()
  }

  /** Login opens above the page, which goes on afterwards. */
  async function signIn() {
    const page = topPage()
    if (!page || isLoginPage(page)) return
    setWaiting(page)
    dropStored('sourceRouteObj')
    dismissLayers()
    await go(`${loginPage}?token=1`, 'navigateTo')
  }

  /** After signing in: back to the page that waits below. Answers whether there is one. */
  function resume() {
    const at = stack.findIndex((page) => markOf(page) === waiting())
    setWaiting()
    if (at < 0 || !isLoginPage(stack[at + 1])) return false
    void navigateBack(stack.length - 1 - at)
    return true
  }

  /** Who leaves the app to sign in finds no page waiting when he comes back: login opens it anew. */
  function leaveToSignIn() {
    const page = stack.find((each) => markOf(each) === waiting())
    if (page) setStored('sourceRouteObj', { type: 'redirectTo', url: page.address })
  }

  /**
   * A server has refused a page for want of a sign-in: login opens, unless the person has gone elsewhere or has
   * closed it over this page before. Then the page offers it.
   */
  async function leaveForLogin(page: Page | undefined) {
    while (current) await current
    if (page && topPage() === page && markOf(page) !== waiting()) await signIn()
  }

  /** Goes back to a page of the stack instead of opening it again. */
  function repages(address: string, method: OpenMethod = 'navigateTo') {
    const { path } = readAddress(address, topPage()?.route.path)
    const found = stack.findLastIndex((page) => page.route.path === path)
    if (found < 0) routerJump(address, method)
    else void navigateBack(stack.length - 1 - found)
  }

  /** Leaves a page that may be the only one. */
  function backOrHome(home = '/pages/home') {
    if (stack.length === 1) void openPage(home, 'reLaunch')
    else void navigateBack()
  }

  return {
    routerJump,
    entranceOf,
    repages,
    backOrHome,
    requireLogin,
    signIn,
    signInAgain,
    leaveToSignIn,
    resume,
    leaveForLogin,
  }
}
