import type { Rolldown } from 'vite'

/**
 * A file for all that these pages share with others, so that each of them comes with little more than it needs. What
 * a module belongs to is found by following who imports it, up to the pages.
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
