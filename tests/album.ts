import { fireEvent } from '@testing-library/vue'
import { expect, vi } from 'vitest'
import { willChoose } from '@/kit'

/** Picks pictures in the simulated phone's open album. */
export async function pickInAlbum(...names: string[]) {
  const input = await vi.waitFor(() => {
    const found = document.querySelector('input[type=file]')
    if (!found) throw new Error('No album is open')
    return found
  })
  const files = names.map((name) => new File([name], name, { type: 'image/png' }))
  Object.defineProperty(input, 'files', { value: files })
  await fireEvent.change(input)
}

/** Adds pictures from the album to an empty form, and waits until they are uploaded. */
export async function addPictures({ tap }: { tap: (what: string) => Promise<void> }, ...names: string[]) {
  willChoose('允许')
  await tap('添加图片')
  await tap('从相册选择')
  await pickInAlbum(...names)
  await vi.waitFor(() => {
    expect(document.querySelectorAll('[aria-label="删除图片"]')).toHaveLength(names.length)
    expect(document.querySelector('[aria-label="正在上传"]')).toBeNull()
  })
}
