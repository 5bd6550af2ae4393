import { $globalData } from '@/common/settings'

/** Watermark over all documents of a shop. */
export const papersMark = `${$globalData.imgurlKelvoOne}papersMark.png`
