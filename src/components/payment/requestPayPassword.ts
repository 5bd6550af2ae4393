import { openLazyLayer, type Page } from '@/kit'

/**
 * Lets the user enter the six-digit pay password. Resolves to `undefined` when they cancel.
 *
 *     const digits = await requestPayPassword(page)
 */
export const requestPayPassword = (page: Page | undefined) =>
  openLazyLayer(page, () => import('./pay-password-popup.vue'), {}, undefined)
