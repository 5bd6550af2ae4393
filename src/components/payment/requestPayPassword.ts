import { openLazyLayer } from '@/kit'

/**
 * Lets the user enter the six-digit pay password. Resolves to `undefined` when they cancel.
 *
 *     const digits = await requestPayPassword()
 */
export const requestPayPassword = () => openLazyLayer(() => import('./pay-password-popup.vue'), {}, undefined)
