import { showLayer } from '../../layers'

/** Scans a code with the camera; gives its text, or nothing when the person leaves. */
export const scanCode = () => showLayer(() => import('./ScannerView.vue'), {}, undefined)
