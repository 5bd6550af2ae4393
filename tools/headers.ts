import type { Plugin } from 'vite'

/**
 * Response headers for the app's files. No site may show the app in a frame. The empty page for third-party HTML is
 * sandboxed into an opaque origin: `public/foreign.html` accepts no HTML without it.
 */
export const headersOf = (path: string) => ({
  'x-content-type-options': 'nosniff',
  'content-security-policy':
    path === '/foreign.html' ? 'sandbox allow-scripts allow-forms allow-popups' : "frame-ancestors 'none'",
})

/** Sends the same headers during development. */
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
  // When the server restarts, Vite's script in the page waits for it in a worker, and then reloads the page.
  transformIndexHtml: (html) => html.replace("default-src 'self' capacitor:;", "$& worker-src 'self' blob:;"),
})
