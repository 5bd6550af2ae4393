import { getRequestListener, type HttpBindings } from '@hono/node-server'
import { loadEnv, type Plugin } from 'vite'
import type { Backend } from '../backend'
import type { Settings } from '../backend/settings'

const answers = /^\/(servers|files|switches)\b/

/** Answers for the mall's servers while the app is developed. A change of the backend's code starts a new world. */
export const standInBackend = (): Plugin => ({
  name: 'stand-in-backend',
  apply: 'serve',
  configureServer(server) {
    const settings = loadEnv('development', server.config.root, 'APP_') as unknown as Settings
    let module: { createBackend: (settings: Settings) => Backend } | undefined
    let backend: Backend
    // Its files add their answers to shared servers: after a change of one, or with a new one, all of them begin anew.
    server.watcher.on('all', (_, file) => {
      if (file.startsWith(`${server.config.root}/backend/`))
        server.environments.ssr.moduleGraph.invalidateAll()
    })
    server.middlewares.use(async (request, response, next) => {
      if (!answers.test(request.url ?? '')) return next()
      const loaded = (await server.ssrLoadModule('/backend/index.ts')) as NonNullable<typeof module>
      if (loaded !== module) {
        module = loaded
        backend = loaded.createBackend(settings)
      }
      await getRequestListener((asked, connection) => backend.fetch(asked, connection as HttpBindings))(
        request,
        response,
      )
    })
  },
})
