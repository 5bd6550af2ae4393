import { mall, refuse } from '../servers'

/**
 * Gives each uploaded file a public address. Pages send one file at a time in the field "files". Guests can send
 * pictures, too.
 */
mall.post('/api/common/fileInfo/newUpload', (c) => {
  const { files, world } = c.var
  if (!files.length) return refuse(c, '请选择文件')
  const stored = files.map((file) => {
    const name = `${crypto.randomUUID()}.${file.name.split('.').at(-1)}`
    world.uploads.set(name, file)
    return { fileUrl: `/files/uploads/${name}` }
  })
  return c.json({ data: stored })
})
