import {
  addressOf,
  findRoute,
  navigateBack,
  openPage,
  pageUncovered,
  readAddress,
  stack,
  topPage,
  type OpenMethod,
  type Page,
} from '@/kit'
import { createPageOpener, type JumpOptions } from './pageOpener'
import { appConfig } from './settings'
import { createLoginNavigation } from './signIn/loginNavigation'
import { isSignedIn } from './signIn/user'
import type { Store } from './store'
import { getStored } from './stored'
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

let offerUpdate = () => {}

/** Registers the function that offers an update when a page requires one. */
export const onUpdateNeeded = (run: () => void) => void (offerUpdate = run)

export type Navigation = ReturnType<typeof createNavigation>

/** Opens pages: one at a time, after checking the app's version and the sign-in. */
export function createNavigation($store: Store, running: { SDKVN: string } = appConfig) {
  const opener = createPageOpener($store)
  const login = createLoginNavigation(opener)

  /** Returns "update" when the app must be updated first, and offers the update. */
  function routerJump(address: string, method: OpenMethod = 'navigateTo', options?: JumpOptions) {
    opener.begin()
    const { path, query } = readAddress(address, topPage()?.route.path)
    if (isVersionNewer(getStored('appVersonName'), running.SDKVN) && !updateExemptPaths.includes(path)) {
      offerUpdate()
      return 'update'
    }
    if (findRoute(path)?.signIn && !isSignedIn()) {
      void login.requireLogin({ returnTo: { type: method, url: addressOf(path, query) } })
      return
    }
    if (!opener.isBusy()) void opener.open(address, method, options)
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
    repages,
    backOrHome,
    /** Continues after a sign-in, also when another login page has replaced the one that requested it. */
    leaveLogin: routerJump,
    ...login,
  }
}

/**
 * The navigation of a page. A late response never covers or closes the page that the user has opened since: it waits
 * until they are back, and does nothing when its own page has closed.
 */
export function navigationOf(page: Page, navigation: Navigation): Navigation {
  const onTop =
    <Args extends unknown[], Result>(navigate: (...args: Args) => Result) =>
    (...args: Args) => {
      if (page.place === 'top') return navigate(...args)
      void pageUncovered(page).then(() => page.place === 'top' && navigate(...args))
      return undefined
    }
  const { routerJump, repages, backOrHome } = navigation
  return {
    ...navigation,
    routerJump: onTop(routerJump),
    repages: onTop(repages),
    backOrHome: onTop(backOrHome),
  }
}
