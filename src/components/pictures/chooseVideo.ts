import { pickVideo, toast, type PictureSource } from '@/kit'

const megabyte = 1024 * 1024
/** In megabytes. */
const maxSize = 500

/** Lets the user record a video or select one from the album. Tells them when it is too large to be uploaded. */
export async function chooseVideo(source?: PictureSource) {
  const picked = await pickVideo({ source })
  if (!picked || Number((picked.size / megabyte).toFixed(2)) <= maxSize) return picked
  void toast('视频不能大于500M')
  return undefined
}
