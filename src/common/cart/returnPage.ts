import { setStored } from '../stored'

declare module '../stored' {
  interface Stored {
    /** Where the cart's arrow leads back to. */
    fromRoute: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  }
}

/** Tab pages and goods pages say this each time they show. */
export const setCartReturnPage = (url: string, type: 'switchTab' | 'navigateTo' = 'switchTab') =>
  setStored('fromRoute', { type, url })
