import type { FileInfo } from '@capacitor/filesystem'

/** Files that the app keeps only to be quick. The phone's plugin brings its own store for a browser. */
const plugin = async () => {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  return { files: Filesystem, directory: Directory.Cache }
}

async function list(path: string): Promise<FileInfo[]> {
  const { files, directory } = await plugin()
  try {
    return (await files.readdir({ directory, path })).files
  } catch {
    // A phone that has cached nothing yet has no such folder.
    return []
  }
}

/** In bytes. */
export async function cacheSize(folder = ''): Promise<number> {
  const sizes = (await list(folder)).map((file) =>
    file.type === 'directory' ? cacheSize(`${folder}${file.name}/`) : file.size,
  )
  return (await Promise.all(sizes)).reduce((total, size) => total + size, 0)
}

/** A file that cannot be removed stays; the others go. */
export async function clearCache() {
  const { files, directory } = await plugin()
  await Promise.allSettled(
    (await list('')).map(({ name: path, type }) =>
      type === 'directory'
        ? files.rmdir({ directory, path, recursive: true })
        : files.deleteFile({ directory, path }),
    ),
  )
}
