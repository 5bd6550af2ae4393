/**
 * The place of a file on this phone, as its plugins want it. Pages hold files by an address that <img> and <video>
 * can show; what only the web view keeps ("blob:…") has no other place.
 */
export const nativePathOf = (path: string) =>
  path.replace(/^\w+:\/\/[^/]+\/_capacitor_(file_|content_\/)/, (_, kind) =>
    kind === 'file_' ? 'file://' : 'content://',
  )

/**
 * Lets a plugin work with a file of this device. One that has no place of its own is in the phone's cache meanwhile;
 * `moved` hears of each piece on its way there.
 */
export async function withFile<Answer>(
  path: string,
  work: (place: string) => Promise<Answer>,
  moved?: () => void,
) {
  const place = nativePathOf(path)
  if (place.startsWith('file:')) return work(place)
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const file = place.startsWith('content:') ? undefined : await readFile(path)
  const copy = { directory: Directory.Cache, path: newFileName(fileNameOf(path, file?.type)) }
  try {
    const { uri } = await Filesystem.writeFile({ ...copy, data: '' })
    if (file) {
      // Each piece travels as one text: a whole video would be too much for the web view.
      for (let from = 0; from < file.size; from += 1_000_000) {
        await Filesystem.appendFile({ ...copy, data: await base64(file.slice(from, from + 1_000_000)) })
        moved?.()
      }
    } else {
      const { FilePicker } = await import('@capawesome/capacitor-file-picker')
      await FilePicker.copyFile({ from: place, to: uri })
    }
    return await work(uri)
  } finally {
    await Filesystem.deleteFile(copy).catch(console.warn)
  }
}

let copies = 0
export const newFileName = (name: string) => `${Date.now()}-${++copies}-${name}`

export async function readFile(path: string) {
  const file = await (await fetch(path)).blob()
  if (!file.size) throw new Error(`${path} is empty`)
  return file
}

/** What a picker has called its files, by their paths: not all of these tell it. */
export const pickedFileNames = new Map<string, string>()

/** Servers and phones look at a name's ending. */
export function fileNameOf(path: string, type = '') {
  const written = pickedFileNames.get(path) ?? path.split(/[?#]/)[0]!.split('/').at(-1)!
  return written.includes('.')
    ? written
    : `${written || 'file'}.${type.split('/')[1]?.split('+')[0] || 'bin'}`
}

function base64(blob: Blob) {
  return new Promise<string>((done, fail) => {
    const reader = new FileReader()
    reader.onload = () => done(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(blob)
  })
}

/** A PNG picture as one text, for servers that want it within a record. */
export const pictureText = async (path: string) =>
  `data:image/png;base64,${await base64(await readFile(path))}`
