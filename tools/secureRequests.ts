import type { Plugin } from 'vite'

/**
 * Loads pictures, videos and frames over HTTPS in an app, even if their address begins with "http:": phones refuse
 * unencrypted connections. Development servers in the local network have no HTTPS.
 */
export const secureRequests = (): Plugin => ({
  name: 'secure-requests',
  apply: (_, { mode }) => mode === 'phone',
  transformIndexHtml: (html) => html.replace('default-src', 'upgrade-insecure-requests; default-src'),
})
