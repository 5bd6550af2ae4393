import { setStored } from '../stored'

declare module '../stored' {
  interface Stored {
    /** The page to which the cart's back arrow leads. */
    fromRoute: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  }
}

/** Call this before the cart opens, for example each time a page with a link to the cart is shown. */
export const setCartReturnPage = (url: string, type: 'switchTab' | 'navigateTo' = 'switchTab') =>
  setStored('fromRoute', { type, url })
