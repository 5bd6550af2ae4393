import { pickVideo, toast, type PictureSource } from '@/kit'

const megabyte = 1024 * 1024
/** In megabytes. */
const maxSize = 500
/** Of recordings, in seconds. Phones' cameras cannot be told to stop. */
const maxDuration = 600

/** Lets the user record a video or select one from the album. Tells them when it is too long or too large. */
export async function chooseVideo(source?: PictureSource) {
  const picked = await pickVideo({ source })
  if (source === 'camera' && picked && Math.floor(picked.duration) > maxDuration) {
    void toast('拍摄的视频不能超过10分钟')
    return undefined
  }
  if (!picked || Number((picked.size / megabyte).toFixed(2)) <= maxSize) return picked
  void toast('视频不能大于500M')
  return undefined
}
