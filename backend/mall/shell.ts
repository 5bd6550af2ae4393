import { mall, ok, refuse, signedIn } from '../servers'
import { picture } from '../pictures'

/** The slides that open the app. */
const slide = (image: string, type: string, typeContent: string, skip = '') => ({
  image,
  type,
  typeContent,
  skip,
  description: '',
})
mall.post('/api/common/loginUser/startUpImg', (c) =>
  ok(c, [
    slide(picture.slide('夏日鲜果季', '产地直采 · 48小时到家', '1f349,1f353', 1), '127', '62'),
    slide(picture.slide('新品抢先看', '每周上新 · 好物先到', '1f381,2728', 4), '127', '61'),
    slide(
      picture.slide('提货券商城', '一券在手 · 好物任选', '1f39f-fe0f,1f6cd-fe0f', 0),
      '120',
      '',
      '/pages/subPackage/home/pointsMall',
    ),
  ]),
)

/** Gives each file a public address. Pages send theirs in the field "files", one at a time. */
mall.post('/api/common/fileInfo/newUpload', signedIn, (c) => {
  const { files, world } = c.var
  if (!files.length) return refuse(c, '请选择文件')
  const stored = files.map((file) => {
    const name = `${crypto.randomUUID()}.${file.name.split('.').at(-1)}`
    world.uploads.set(name, file)
    return { fileUrl: `/files/uploads/${name}` }
  })
  return ok(c, stored)
})
