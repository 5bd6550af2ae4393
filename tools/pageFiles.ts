import { existsSync } from 'node:fs'
import { normalizePath, type Plugin } from 'vite'
import { pages } from '../src/app/pages.ts'

/** Most users start on these pages, so their code is part of the main file. */
const first = ['pages/guideAd', 'pages/home']

/**
 * Provides the app with the code of every declared page that exists, loaded when the page opens. The file's path is the
 * page's address: `/pages_user/order/search` is `src/pages_user/order/search.vue`.
 *
 * `virtual:page-files/start` lists the pages on which users start, and loads with the app. `virtual:page-files/others`
 * lists all others: the names of their hundreds of files would be a seventh of the home tab's scripts.
 */
export function pageFiles(startPages: string[]): Plugin {
  const file = (path: string) => `/src/${path}.vue`
  const declared = Object.entries(pages).flatMap(([folder, rows]) =>
    Object.keys(rows).map((page) => `${folder}/${page}`),
  )
  const isAtStart = (path: string) => first.includes(path) || startPages.includes(path)
  const modules: Record<string, string[]> = {
    'virtual:page-files/start': declared.filter(isAtStart),
    'virtual:page-files/others': declared.filter((path) => !isAtStart(path)),
  }
  let root = ''
  let together: string[] = []
  return {
    name: 'page-files',
    configResolved(config) {
      root = config.root
      if (config.command === 'build') together = first
    },
    resolveId: (id) => (id in modules ? `\0${id}` : undefined),
    load(id) {
      const built = modules[id.slice(1)]?.filter((path) => existsSync(root + file(path)))
      if (!built) return
      const included = built.filter((path) => together.includes(path))
      const imports = included.map((path, index) => `import * as page${index} from '${file(path)}'`)
      const lines = built.map((path) => {
        const index = included.indexOf(path)
        return `  '/${path}': async () => ${index < 0 ? `import('${file(path)}')` : `page${index}`},`
      })
      return `${imports.join('\n')}\nexport const pageFiles = {\n${lines.join('\n')}\n}`
    },
    configureServer(server) {
      const refresh = (changed: string) => {
        if (!declared.some((path) => normalizePath(changed) === root + file(path))) return
        for (const name of Object.keys(modules)) {
          const module = server.moduleGraph.getModuleById(`\0${name}`)
          if (module) server.moduleGraph.invalidateModule(module)
        }
        server.ws.send({ type: 'full-reload' })
      }
      server.watcher.on('add', refresh)
      server.watcher.on('unlink', refresh)
    },
  }
}
