import { $globalData } from '@/common/settings'

/** Watermark over all documents of a shop. */
export const documentWatermark = `${$globalData.imgurlKelvoOne}papersMark.png`
