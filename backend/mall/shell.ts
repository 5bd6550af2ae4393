import { mall, ok, refuse, signedIn } from '../servers'
import { picture } from '../pictures'

/** What the app asks for before anyone signs in: slides, versions, uploads. */
mall.post('/api/common/loginUser/startUpImg', (c) =>
  ok(c, [
    {
      image: picture.banner('TavixAI', '好物 · 好生活', '1f6cd-fe0f,1f381', 0, 750, 1500),
      type: '0',
      typeContent: '',
      skip: '',
      description: '',
    },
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
