import {
  actionSheet,
  openLazyLayer,
  pickPictures,
  toast,
  topPage,
  transfersNeedStorage,
  type Page,
  type PermissionId,
  type PictureSource,
} from '@/kit'
import { ensurePermission } from '../permission/ensurePermission'

interface Choice {
  /** Number of pictures that may be selected at once. */
  count?: number
  /** Maximum including the existing pictures, named in the message when too many are selected. */
  most?: number
  /** Without it, the user chooses between camera and album. */
  source?: PictureSource
  /** Aspect ratio (width / height) to which each picture is cropped. */
  crop?: number
  /** Key of the stored form field that the pictures are for: see `onRestoredPhoto`. */
  field?: string
}

const permissions: Record<PictureSource, PermissionId> = {
  camera: 'CAMERA',
  album: 'WRITE_EXTERNAL_STORAGE',
}

/** Pages on which pictures are being chosen. */
const running = new Set<Page | undefined>()

/**
 * Lets the user take or select pictures, with the permission request and cropping. Resolves to their paths on this
 * device, or to an empty array when the user cancels.
 *
 *   const [path] = await choosePictures({ crop: 1 })
 *   if (path) avatar.value = await uploadFile(app, path)
 *
 * For pictures in forms, `usePictures` also handles the upload.
 */
export async function choosePictures(choice: Choice = {}) {
  const page = topPage()
  if (running.has(page)) return []
  running.add(page)
  try {
    return await choose(page, choice)
  } finally {
    running.delete(page)
  }
}

async function choose(page: Page | undefined, { count = 1, most = count, source, crop, field }: Choice) {
  const from = await chooseSource(source)
  if (!from) return []
  const picked = await pickPictures({ source: from, count, field })
  if (picked.length > count) {
    void toast(`图片最多上传${most}张`)
    return []
  }
  const paths: string[] = []
  for (const { path } of picked) {
    const cropped = crop ? await cropPicture(page, path, crop) : path
    if (cropped) paths.push(cropped)
  }
  return paths
}

/**
 * Lets the user choose between camera and album, and requests the permission. Resolves to undefined when the user
 * cancels or refuses.
 */
export async function chooseSource(source?: PictureSource) {
  const from = source ?? (await selectCamera())
  if (!from || !(await ensurePermission(permissions[from]))) return undefined
  // The picture is going to be uploaded.
  const needsStorage = from === 'camera' && (await transfersNeedStorage())
  return !needsStorage || (await ensurePermission('WRITE_EXTERNAL_STORAGE')) ? from : undefined
}

async function selectCamera(): Promise<PictureSource | undefined> {
  const choice = await actionSheet(topPage(), ['拍摄', '从相册选择'])
  return choice === undefined ? undefined : choice === 0 ? 'camera' : 'album'
}

const cropPicture = (page: Page | undefined, path: string, ratio: number) =>
  openLazyLayer(page, () => import('./picture-cropper.vue'), { path, ratio }, undefined)
