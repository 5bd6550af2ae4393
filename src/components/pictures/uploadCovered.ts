import { openLayer, type Page } from '@/kit'
import type { uploadFile } from '@/common/uploads'
import UploadCover from './upload-cover.vue'

/**
 * Uploads pictures while their page is covered, and resolves to the addresses. The user can retry failed uploads.
 * Cancelling, or leaving the page, ends the upload with an empty array.
 *
 *   const [avatar] = await uploadCovered(page, await choosePictures({ crop: 1 }), uploadFile)
 */
export const uploadCovered = async (page: Page, paths: string[], upload: typeof uploadFile) =>
  paths.length ? openLayer(page, UploadCover, { paths, upload }, []) : []
