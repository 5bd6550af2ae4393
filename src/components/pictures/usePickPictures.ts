import {
  actionSheet,
  hideLoading,
  pickPictures,
  showLayer,
  showLoading,
  type PermissionId,
  type PictureSource,
} from '@/kit'
import { Told } from '@/common/reply'
import { useApp, type Services } from '@/common/services'
import { uploadFile } from '@/common/uploads'
import { askPermission } from '../permission/askPermission'
import type { Asking } from '../permission/permissionTexts'

interface PickOptions {
  /** How many may be chosen at once. */
  count?: number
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

/**
 * The way of a picture into a form: camera or album, permission, choice, cut, upload. Gives the addresses of those
 * that arrived, and none when the person changes his mind.
 *
 *   const pick = usePickPictures({ crop: 1 })
 *   const [avatar] = await pick()
 *
 * A form that collects several pictures shows them with <picture-uploader>.
 */
export function usePickPictures({ count = 1, source, crop, asking }: PickOptions = {}) {
  const app = useApp()
  let running = false

  async function pick(most: number) {
    const from = source ?? (await selectCamera())
    if (!from || !(await askPermission(permissions[from], asking))) return []
    const paths: string[] = []
    for (const { path } of await pickPictures({ source: from, count: most })) {
      const cut = crop ? await cutPicture(path, crop) : path
      if (cut) paths.push(cut)
    }
    return paths.length ? uploadAll(app, paths) : []
  }

  return async (most = count) => {
    if (running) return []
    running = true
    try {
      return await pick(most)
    } finally {
      running = false
    }
  }
}

async function selectCamera(): Promise<PictureSource | undefined> {
  const choice = await actionSheet(['拍摄', '从相册选择'])
  return choice === undefined ? undefined : choice === 0 ? 'camera' : 'album'
}

const cutPicture = (path: string, ratio: number) =>
  showLayer(() => import('./picture-cutter.vue'), { path, ratio }, undefined)

/** Of a picture that did not arrive the person has been told; the others keep their order. */
async function uploadAll(app: Services, paths: string[]) {
  showLoading('正在上传中...')
  const sent = await Promise.allSettled(paths.map((path) => uploadFile(app, path)))
  hideLoading()
  for (const each of sent) if (each.status === 'rejected' && !(each.reason instanceof Told)) throw each.reason
  return sent.flatMap((each) => (each.status === 'fulfilled' ? [each.value] : []))
}
