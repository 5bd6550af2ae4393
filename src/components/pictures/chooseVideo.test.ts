import { expect, it } from 'vitest'
import type { PictureSource } from '@/kit'
import { refusalOf } from './chooseVideo'

it.each<[PictureSource, { duration: number; megabytes: number }, string | undefined]>([
  ['camera', { duration: 600.4, megabytes: 500 }, undefined],
  ['camera', { duration: 601, megabytes: 20 }, '拍摄的视频不能超过10分钟'],
  ['album', { duration: 3600, megabytes: 20 }, undefined],
  ['album', { duration: 60, megabytes: 501 }, '视频不能大于500M'],
])('checks a video from the %s: %o', (source, { duration, megabytes }, refusal) => {
  expect(refusalOf({ duration, size: megabytes * 1024 * 1024 }, source)).toBe(refusal)
})
