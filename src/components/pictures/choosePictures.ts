import { actionSheet, pickPictures, openLazyLayer, toast, type PermissionId, type PictureSource } from '@/kit'
import { askPermission } from '../permission/askPermission'
import type { Asking } from '../permission/permissionTexts'

interface Choice {
  /** How many may be chosen at once. */
  count?: number
  /** How many there may be in all, where there are some already: that is said to who chooses too many. */
  most?: number
  /** Without it the person chooses. */
  source?: PictureSource
  /** Each picture is cut to this shape, width by height. */
  crop?: number
  /** Who asks for the camera and the album. */
  asking?: Asking
}

const permissions: Record<PictureSource, PermissionId> = {
  camera: 'CAMERA',
  album: 'WRITE_EXTERNAL_STORAGE',
}

let running = false

/**
 * A person chooses pictures: camera or album, permission, choice, cut. Gives their paths on this device, and none when
 * he changes his mind.
 *
 *   const [path] = await choosePictures({ crop: 1 })
 *   if (path) avatar.value = await uploadFile(app, path)
 *
 * The pictures of a form go up by themselves: see `usePictures`.
 */
export async function choosePictures(choice: Choice = {}) {
  if (running) return []
  running = true
  try {
    return await choose(choice)
  } finally {
    running = false
  }
}

async function choose({ count = 1, most = count, source, crop, asking }: Choice) {
  const from = await chooseSource(source, asking)
  if (!from) return []
  const picked = await pickPictures({ source: from, count })
  if (picked.length > count) {
    void toast(`图片最多上传${most}张`)
    return []
  }
  const paths: string[] = []
  for (const { path } of picked) {
    const cut = crop ? await cutPicture(path, crop) : path
    if (cut) paths.push(cut)
  }
  return paths
}

/** Camera or album, once the app may use it. */
export async function chooseSource(source?: PictureSource, asking?: Asking) {
  const from = source ?? (await selectCamera())
  return from && (await askPermission(permissions[from], asking)) ? from : undefined
}

async function selectCamera(): Promise<PictureSource | undefined> {
  const choice = await actionSheet(['拍摄', '从相册选择'])
  return choice === undefined ? undefined : choice === 0 ? 'camera' : 'album'
}

const cutPicture = (path: string, ratio: number) =>
  openLazyLayer(() => import('./picture-cutter.vue'), { path, ratio }, undefined)
