import {
  addressOf,
  findRoute,
  navigateBack,
  readAddress,
  readSessionState,
  stack,
  toast,
  topPage,
  wait,
  writeSessionState,
  type Page,
} from '@/kit'
import { loginPage, type PageOpener } from '../pageOpener'
import { dropStored, getStored, setStored, type Stored } from '../stored'
import { isSignedIn } from './user'

export const signInFirst = '还未登录哦,请先登录!'
/** In ms. How long a message is shown before the page changes. */
const readingTime = 2000

export interface LoginPrompt {
  text?: string
  /** Where to continue after the sign-in. The default is the home tab. */
  returnTo?: Stored['sourceRouteObj']
}

export const isLoginPage = (page: Page | undefined) => page?.route.path.startsWith('/pages_login/') === true

/** Identifies a page of the stack. Tabs have their path, since they may be created again. */
const keyOf = ({ id, route }: Page) => (route.isTab ? route.path : id)

/** The page below login, to which the sign-in returns. */
const isReturnPage = (page: Page) => keyOf(page) === readSessionState('waiting')
const setReturnPage = (page?: Page) => writeSessionState('waiting', page && keyOf(page))

/** Opens the login page, and continues after the sign-in. */
export function createLoginNavigation({ open, settled, begin }: PageOpener) {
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
    const page = topPage()
    const isLatest = begin()
    setReturnPage()
    await toast(text, { duration: readingTime })
    await wait(readingTime)
    if (!isLatest() || topPage() !== page || isSignedIn()) return
    // Closing login returns to the same page.
    if (returnTo?.url === page?.address) return signIn()
    if (returnTo) setStored('sourceRouteObj', returnTo)
    else dropStored('sourceRouteObj')
    await open(loginPage, returnTo ? 'navigateTo' : 'redirectTo')
  }

  /** Opens login above the current page, which continues afterwards. */
  async function signIn() {
    const page = topPage()
    if (!page || isLoginPage(page)) return
    setReturnPage(page)
    dropStored('sourceRouteObj')
    await open(`${loginPage}?token=1`, 'navigateTo')
  }

  /**
   * Opening login signs the user out. So the page first handles the refusal, which it receives right after this call,
   * as the user who sent the request.
   */
  async function refusalHandled() {
    await wait(0)
    await settled()
  }

  /**
   * Called when the mall has ended this token's sign-in. Opens login above the page, which keeps its input; only once
   * for several responses, and not when the user has already signed in again.
   */
  async function signInAgain(token: string) {
    await refusalHandled()
    if (getStored('token') === token) await signIn()
  }

  /**
   * Opens login after a server has refused a page's request, unless the user has gone elsewhere or has already closed
   * login over this page. The page then offers the sign-in itself.
   */
  async function signInFor(page: Page | undefined) {
    await refusalHandled()
    if (page && topPage() === page && !isReturnPage(page)) await signIn()
  }

  /** After a sign-in, returns to the page below login. Returns whether there is one. */
  function returnFromLogin() {
    const at = stack.findIndex(isReturnPage)
    setReturnPage()
    if (at < 0 || !isLoginPage(stack[at + 1])) return false
    void navigateBack(stack.length - 1 - at)
    return true
  }

  /**
   * Called before a sign-in on WeChat's web page, which unloads the app: login then reopens the page below it by its
   * address.
   */
  function storeReturnPage() {
    const page = stack.find(isReturnPage)
    if (page) setStored('sourceRouteObj', { type: 'redirectTo', url: page.address })
  }

  return { entranceOf, requireLogin, signIn, signInAgain, signInFor, returnFromLogin, storeReturnPage }
}
