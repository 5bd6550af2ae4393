import type { Plugin } from 'vite'

/**
 * What a server sends with the app's files, besides their type and age. Nobody frames the app. The empty page for
 * HTML of others is nobody's origin: `public/foreign.html` takes none in without this.
 */
export const headersOf = (path: string) => ({
  'x-content-type-options': 'nosniff',
  'content-security-policy':
    path === '/foreign.html' ? 'sandbox allow-scripts allow-forms allow-popups' : "frame-ancestors 'none'",
})

/** The same while the app is developed. */
export const headers = (): Plugin => ({
  name: 'headers',
  apply: 'serve',
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      for (const [name, value] of Object.entries(headersOf(request.url ?? '')))
        response.setHeader(name, value)
      next()
    })
  },
})
