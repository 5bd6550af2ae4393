import { pickVideo, toast, type PickedVideo, type PictureSource } from '@/kit'

const megabyte = 1024 * 1024
/** In megabytes. */
const maxSize = 500
/** In seconds. Only for recordings, since phones' cameras cannot be told to stop. */
const maxDuration = 600

/** Lets the user record a video or select one from the album. Tells them when it is too long or too large. */
export async function chooseVideo(source?: PictureSource) {
  const picked = await pickVideo({ source })
  const refusal = picked && refusalOf(picked, source)
  if (!refusal) return picked
  void toast(refusal)
  return undefined
}

/** Why a video cannot be used; undefined if it can. */
export function refusalOf(
  { duration, size }: Pick<PickedVideo, 'duration' | 'size'>,
  source?: PictureSource,
) {
  if (source === 'camera' && Math.floor(duration) > maxDuration) return '拍摄的视频不能超过10分钟'
  return Number((size / megabyte).toFixed(2)) > maxSize ? '视频不能大于500M' : undefined
}
