import { AsyncLocalStorage } from 'node:async_hooks'
import { onTestFinished } from 'vitest'

const serverCode = new AsyncLocalStorage<true>()

/** Runs code of the servers by their own clock. */
export const atServers = <Result>(run: () => Result) => serverCode.run(true, run)

/** Sets the phone's clock ahead of the servers' by a number of seconds, or behind when negative. */
export function setPhoneAhead(seconds: number) {
  const ServerDate = Date
  const now = () => ServerDate.now() + (serverCode.getStore() ? 0 : seconds * 1000)
  globalThis.Date = new Proxy(ServerDate, {
    construct: (_, values) => Reflect.construct(ServerDate, values.length ? values : [now()]) as Date,
    get: (_, name) => (name === 'now' ? now : (Reflect.get(ServerDate, name) as unknown)),
  })
  onTestFinished(() => void (globalThis.Date = ServerDate))
}
