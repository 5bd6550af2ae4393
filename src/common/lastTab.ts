import { setStored } from './stored'

declare module './stored' {
  interface Stored {
    /** Where the cart's arrow leads back to. */
    fromRoute: { type: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'; url: string }
  }
}

/** A tab page says this each time it shows. */
export const leadCartBackTo = (url: string) => setStored('fromRoute', { type: 'switchTab', url })
