import type { FileInfo } from '@capacitor/filesystem'

/** The phone's cache folder. In a browser, the plugin provides its own storage. */
const plugin = async () => {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  return { files: Filesystem, directory: Directory.Cache }
}

async function list(path: string): Promise<FileInfo[]> {
  const { files, directory } = await plugin()
  try {
    return (await files.readdir({ directory, path })).files
  } catch {
    // The folder does not exist until something has been cached.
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

/** Deletes what it can: one failure does not stop the others. */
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
