import type { Rolldown } from 'vite'

/**
 * Creates a chunk for the modules that these pages share with others, so that each page loads little more than it
 * needs. Pages are found by following a module's importers.
 */
export const sharedBy = (name: string, pages: string[]) => ({
  debugName: name,
  minShareCount: 2,
  name(id: string, modules: Rolldown.ChunkingContext) {
    const users = new Set([id])
    for (const user of users) {
      if (pages.some((page) => user.endsWith(`/src/${page}.vue`))) return name
      for (const importer of modules.getModuleInfo(user)?.importers ?? []) users.add(importer)
    }
    return null
  },
})
