import { signParams } from '../src/common/cipher'
import { formFields } from '../src/kit/request'
import { json, mall, mall2 } from './servers'

/** Creates a request to the mall, encoded and signed like the app's. For tests. */
export function mallRequest(path: string, fields: object, authorization: string) {
  const isSecond = mall2.routes.some((route) => route.path === path)
  const takesJson = [...mall.routes, ...mall2.routes].some(
    (route) => route.path === path && route.handler === json,
  )
  return new Request(`http://mall/servers/${isSecond ? 'mall2' : 'mall'}${path}`, {
    method: 'POST',
    headers: {
      authorization,
      'x-signature': signParams(fields),
      ...(takesJson && { 'content-type': 'application/json' }),
    },
    body: takesJson ? JSON.stringify(fields) : new URLSearchParams(formFields(fields)),
  })
}
