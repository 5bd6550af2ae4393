import { mall, ok, refuse, signedIn } from '../servers'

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
