import type { LiveRoom } from '@/common/api/liveRooms'
import { displayWidth } from '@/common/texts/text'
import type { PosterBox } from '../../share/poster'

/** The badge on a room's poster: the state, a note, and the background colour of the state. */
export type RoomBadge = readonly [state: string, note: string, colour: string]

export const roomPoster = (
  { name = '', ownerName, ownerPhoto }: LiveRoom,
  picture: string,
  [state, note, fill]: RoomBadge,
  code: string,
): PosterBox => {
  const white = (text: string, size: number) => ({ text, size, color: '#fff' })
  return {
    width: 316,
    height: 495,
    radius: 16,
    fill: '#fff',
    parts: [
      { at: [0, 0], picture, width: 316, height: 421, radius: [16, 16, 0, 0] },
      { at: [0, 341], width: 316, height: 80, fill: ['rgba(0,0,0,0)', 'rgba(0,0,0,.8)'], parts: [] },
      { at: [14, 372], width: 288, parts: [{ ...white(name, 15), weight: 600 }] },
      { at: [14, 395], picture: ownerPhoto, width: 16, height: 16, radius: 8 },
      { at: [34, 396], width: 268, parts: [white(ownerName, 11)] },
      {
        at: [8, 8],
        width: note ? 86 + 5 * displayWidth(note) : 72,
        height: 22,
        row: true,
        gap: 6,
        align: 'center',
        radius: 11,
        fill: 'rgba(0,0,0,.5)',
        parts: [
          { width: 72, height: 22, padding: 4, align: 'center', radius: 11, fill, parts: [white(state, 10)] },
          white(note, 10),
        ],
      },
      {
        at: [14, 438],
        width: 220,
        gap: 6,
        parts: [
          { text: '1.保存图片到相册', size: 12 },
          { text: '2.点击识别二维码进入直播间', size: 12 },
        ],
      },
      { at: [246, 430], picture: code, width: 56, height: 56, essential: true },
    ],
  }
}
