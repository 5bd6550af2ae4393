import { osName, savePicture, toast } from '@/kit'
import { ensurePermission } from '../permission/ensurePermission'

/** Saves a picture to the phone's album, and tells the user. */
export async function saveToAlbum(picture: string, saved = '已保存到相册') {
  // An iPhone asks by itself, and only for adding pictures. `ensurePermission` would ask for access to all of them.
  if (osName() !== 'ios' && !(await ensurePermission('WRITE_EXTERNAL_STORAGE'))) return
  await toast((await savePicture(picture)) ? saved : '保存失败')
}
