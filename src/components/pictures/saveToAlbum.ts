import { osName, savePicture, toast } from '@/kit'
import { ensurePermission } from '../permission/ensurePermission'

/** Saves a picture to the phone's album, and tells the user. Resolves to whether it was saved. */
export async function saveToAlbum(picture: string, saved = '已保存到相册') {
  // An iPhone asks by itself, and only for adding pictures. `ensurePermission` would ask for access to all of them.
  if (osName() !== 'ios' && !(await ensurePermission('WRITE_EXTERNAL_STORAGE'))) return false
  const isSaved = await savePicture(picture)
  await toast(isSaved ? saved : '保存失败')
  return isSaved
}
