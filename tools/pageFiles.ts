import { existsSync } from 'node:fs'
import { normalizePath, type Plugin } from 'vite'
import { pages } from '../src/app/pages.ts'

const name = 'virtual:page-files'

/** Most users start on these pages, so their code is part of the main file. */
const first = ['pages/guideAd', 'pages/home']

/**
 * Provides the app with the code of every declared page that exists, loaded when the page opens. The file's path is the
 * page's address: `/pages_user/order/search` is `src/pages_user/order/search.vue`.
 */
export function pageFiles(): Plugin {
  const file = (path: string) => `/src/${path}.vue`
  const declared = Object.entries(pages).flatMap(([folder, rows]) =>
    Object.keys(rows).map((page) => `${folder}/${page}`),
  )
  let root = ''
  let together: string[] = []
  return {
    name: 'page-files',
    configResolved(config) {
      root = config.root
      if (config.command === 'build') together = first
    },
    resolveId: (id) => (id === name ? `\0${name}` : undefined),
    load(id) {
      if (id !== `\0${name}`) return
      const built = declared.filter((path) => existsSync(root + file(path)))
      const imports = together.map((path, index) => `import * as page${index} from '${file(path)}'`)
      const lines = built.map((path) => {
        const index = together.indexOf(path)
        return `  '/${path}': async () => ${index < 0 ? `import('${file(path)}')` : `page${index}`},`
      })
      return `${imports.join('\n')}\nexport const pageFiles = {\n${lines.join('\n')}\n}`
    },
    configureServer(server) {
      const refresh = (changed: string) => {
        if (!declared.some((path) => normalizePath(changed) === root + file(path))) return
        const module = server.moduleGraph.getModuleById(`\0${name}`)
        if (module) server.moduleGraph.invalidateModule(module)
        server.ws.send({ type: 'full-reload' })
      }
      server.watcher.on('add', refresh)
      server.watcher.on('unlink', refresh)
    },
  }
}
