import { openLazyLayer } from '../../layers'

/** Scans a code with the camera; gives its text, or nothing when the person leaves. */
export const scanCode = () => openLazyLayer(() => import('./ScannerView.vue'), {}, undefined)
