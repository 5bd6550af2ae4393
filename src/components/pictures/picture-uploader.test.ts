import { cleanup, fireEvent, render, waitFor } from '@testing-library/vue'
import { afterEach, expect, it } from 'vitest'
import { willChoose } from '@/kit'
import { servicesKey } from '@/common/services'
import { openApp } from '../../../tests/openApp'
import PictureUploader from './picture-uploader.vue'

afterEach(cleanup)

const granted = { playedPhone: { permissions: {} } }

async function open(modelValue: string[] = []) {
  const app = await openApp('/pages_login/agree', { as: 'shopper', stored: granted })
  const view = render(PictureUploader, {
    props: { modelValue, max: 3 },
    global: { provide: { [servicesKey]: app.services } },
  })
  return { ...app, view, chosen: () => view.emitted('update:modelValue')?.at(-1) as [string[]] | undefined }
}

/** The phone's album, where the person picks these. */
async function pick(...names: string[]) {
  const input = await waitFor(() => {
    const found = document.querySelector<HTMLInputElement>('input[type=file]')
    if (!found) throw new Error('No album is open')
    return found
  })
  const files = names.map((name) => new File([name], name, { type: 'image/png' }))
  Object.defineProperty(input, 'files', { value: files })
  await fireEvent.change(input)
}

it('asks for the album, sends the pictures and keeps their order', async () => {
  const { view, tap, backend, chosen } = await open(['/a.png'])
  willChoose('允许')
  await fireEvent.click(view.getByLabelText('添加图片'))
  await tap('从相册选择')
  await pick('first.png', 'second.png', 'too-many.png')
  await waitFor(() => expect(chosen()).toBeDefined())
  const [kept, ...added] = chosen()?.[0] ?? []
  const sent = added.map((address) => backend.uploads.get(address.split('/').at(-1) ?? '')?.text())
  expect(kept).toBe('/a.png')
  expect(await Promise.all(sent)).toEqual(['first.png', 'second.png'])
})

it('leads to the settings when the camera has been refused for good', async () => {
  const { view, tap, see } = await open()
  willChoose('拒绝且不再询问')
  await fireEvent.click(view.getByLabelText('添加图片'))
  await tap('拍摄')
  await see('还没有相机/摄像头权限，立即去设置开启？')
  expect(document.querySelector('input[type=file]')).toBeNull()
})

it('says so when a picture did not arrive', async () => {
  const { view, tap, see, pull, chosen } = await open()
  willChoose('允许')
  await fireEvent.click(view.getByLabelText('添加图片'))
  await tap('从相册选择')
  pull('断开网络')
  await pick('first.png')
  await see('上传失败')
  expect(chosen()?.[0] ?? []).toEqual([])
})
