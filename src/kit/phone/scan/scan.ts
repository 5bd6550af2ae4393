import { openLazyLayer } from '../../loadCode'

/** Scans a code with the camera. Resolves to its text, or undefined when the user cancels. */
export const scanCode = () => openLazyLayer(() => import('./ScannerView.vue'), {}, undefined)
