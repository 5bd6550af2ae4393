import { setStored } from '../stored'

declare module '../stored' {
  interface Stored {
    /** The page to which the cart's back arrow leads. */
    fromRoute: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  }
}

/** Called by tab pages and goods pages each time they are shown. */
export const setCartReturnPage = (url: string, type: 'switchTab' | 'navigateTo' = 'switchTab') =>
  setStored('fromRoute', { type, url })
