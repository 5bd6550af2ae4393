import type { NewsArticle } from '@/common/api/feed'
import { $globalData } from '@/common/settings'
import { displayWidth } from '@/common/texts/text'
import type { PosterBox } from '@/components/share/poster'

const green = '#24C163'

/** `code` is the picture of the QR code that opens the article. */
export const newsPoster = (
  { title, listImage, name, ownerPhoto, ownerName }: NewsArticle,
  code: string,
): PosterBox => ({
  width: 316,
  radius: 16,
  fill: '#fff',
  parts: [
    {
      picture: `${$globalData.imgurlKelvoOne}newsHead.png`,
      width: 316,
      height: 100,
      radius: [16, 16, 0, 0],
    },
    {
      padding: 18,
      gap: 10,
      align: 'center',
      parts: [
        { width: 280, parts: [{ text: title, size: 16, weight: 500, lines: 2 }] },
        { picture: listImage, width: 280, height: 280, radius: 12 },
        { text: name, size: 14 },
        {
          row: true,
          gap: 4,
          align: 'center',
          width: 16 + 4 + 5 * displayWidth(ownerName),
          parts: [
            { picture: ownerPhoto, width: 16, height: 16, radius: 8 },
            { text: ownerName, size: 10, color: '#666' },
          ],
        },
        {
          width: 280,
          height: 74,
          radius: 10,
          border: green,
          parts: [
            { at: [12, 14], text: '保存图片到相册', size: 16 },
            {
              at: [12, 43],
              padding: 4,
              width: 152,
              radius: 10,
              fill: green,
              parts: [{ text: '长按识别小程序查看资讯', size: 12, color: '#fff' }],
            },
            { at: [212, 10], picture: code, width: 54, height: 54, essential: true },
          ],
        },
      ],
    },
  ],
})
