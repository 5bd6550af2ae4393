import { mall2 } from './servers'

/** Returns the URL of a request to the mall at the right one of its two addresses. For tests. */
export function mallUrl(path: string) {
  const isSecond = mall2.routes.some((route) => route.path === path)
  return `http://mall/servers/${isSecond ? 'mall2' : 'mall'}${path}`
}
