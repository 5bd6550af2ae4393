import { openLazyLayer } from '@/kit'

/**
 * The person types the six digits that protect his money; nothing when he changes his mind.
 *
 *   const digits = await askPayPassword()
 */
export const askPayPassword = () => openLazyLayer(() => import('./pay-password-popup.vue'), {}, undefined)
