import { $globalData } from '@/common/settings'

/** Lies over every paper of a shop. */
export const papersMark = `${$globalData.imgurlKelvoOne}papersMark.png`
