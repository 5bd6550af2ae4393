import { $globalData } from '@/common/settings'

/** The cover and background of rooms whose anchor has selected no pictures. */
export const defaultRoomPicture = `${$globalData.imgurlKelvo}live/room.png`
