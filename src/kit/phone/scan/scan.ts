import { openLazyLayer } from '../../loadCode'
import { topPage } from '../../pages/stack'

/** Scans a code with the camera. Resolves to its text, or undefined when the user cancels. */
export const scanCode = () => openLazyLayer(topPage(), () => import('./ScannerView.vue'), {}, undefined)
