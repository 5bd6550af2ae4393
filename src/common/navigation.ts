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

/** Pages that outdated versions can still open. */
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
/** In ms. How long a message is shown before the page changes. */
const readingTime = 2000

export interface JumpOptions {
  /** Records for the page. They are passed in memory, since an address may only contain what a link may contain. */
  data?: unknown
  /** Called when the navigation has ended, whether or not the page opened. */
  complete?: () => void
}

export interface LoginPrompt {
  text?: string
  /** Where to continue after the sign-in. The default is the home tab. */
  returnTo?: Stored['sourceRouteObj']
}

export const isSignedIn = () => Boolean(currentUser()?.userId)

export const isLoginPage = (page: Page | undefined) => page?.route.path.startsWith('/pages_login/') === true

let offerUpdate = () => {}

/** Registers the function that offers an update when a page requires one. */
export const onUpdateNeeded = (run: () => void) => void (offerUpdate = run)

/**
 * The page below login, to which the sign-in returns. Tabs are identified by their path, since they may have been
 * recreated.
 */
const waiting = () => readSessionState('waiting')
const setWaiting = (page?: Page) => writeSessionState('waiting', page && markOf(page))
const markOf = ({ id, route }: Page) => (route.isTab ? route.path : id)

export type Navigation = ReturnType<typeof createNavigation>

/** Opens pages: one at a time, after checking the app's version and the sign-in. */
export function createNavigation(running: { SDKVN: string } = appConfig) {
  let current: Promise<unknown> | undefined
  /** Incremented with each navigation, so that only the latest one continues. */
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

  /** Returns "update" when the app must be updated first, and offers the update. */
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

  /**
   * Where a link to this address starts: pages that need a signed-in user open login first, which then continues to
   * them.
   */
  function entranceOf(address: string) {
    const { path, query } = readAddress(address)
    if (!findRoute(path)?.signIn || isSignedIn()) return address
    setStored('sourceRouteObj', { type: 'redirectTo', url: addressOf(path, query) })
    return loginPage
  }

  /**
   * Tells the user to sign in, and opens login unless they have gone elsewhere in the meantime. Resolves afterwards, so
   * that nothing opens in between.
   */
  async function requireLogin({ text = signInFirst, returnTo }: LoginPrompt = {}) {
    const asking = topPage()
    const way = ++ways
    setWaiting()
    await toast(text, { duration: readingTime })
    await new Promise((done) => setTimeout(done, readingTime))
    if (way !== ways || topPage() !== asking || isSignedIn()) return
    // Closing login returns to the same page.
    if (returnTo?.url === asking?.address) return signIn()
    if (returnTo) setStored('sourceRouteObj', returnTo)
    else dropStored('sourceRouteObj')
    await go(loginPage, returnTo ? 'navigateTo' : 'redirectTo')
  }

  /**
   * Called when the mall has ended this token's sign-in. Opens login above the page, which keeps its input; only once
   * for several responses, and not when the user has already signed in again.
   */
  async function signInAgain(token: string) {
    while (current) await current
    if (getStored('token') === token) await signIn()
  }

  /** Opens login above the current page, which continues afterwards. */
  async function signIn() {
    const page = topPage()
    if (!page || isLoginPage(page)) return
    setWaiting(page)
    dropStored('sourceRouteObj')
    dismissLayers()
    await go(`${loginPage}?token=1`, 'navigateTo')
  }

  /** After a sign-in, returns to the page below login. Returns whether there is one. */
  function resume() {
    const at = stack.findIndex((page) => markOf(page) === waiting())
    setWaiting()
    if (at < 0 || !isLoginPage(stack[at + 1])) return false
    void navigateBack(stack.length - 1 - at)
    return true
  }

  /**
   * Called before a sign-in on WeChat's web page, which unloads the app: login then reopens the page below it by its
   * address.
   */
  function leaveToSignIn() {
    const page = stack.find((each) => markOf(each) === waiting())
    if (page) setStored('sourceRouteObj', { type: 'redirectTo', url: page.address })
  }

  /**
   * Opens login after a server has refused a page's request, unless the user has gone elsewhere or has already closed
   * login over this page. The page then offers the sign-in itself.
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

  /** Goes back, or to the home page when there is no page below. */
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
