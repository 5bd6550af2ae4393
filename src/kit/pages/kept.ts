import { shallowRef, watch, type ShallowRef } from 'vue'
import { onUnload, usePage } from './page'

/**
 * A page that is opened begins with nothing. The app may have been left without closing an earlier one of the same
 * address.
 */
export function forgetKept(address: string) {
  for (const key of Object.keys(sessionStorage))
    if (key.startsWith(`${address}#`)) sessionStorage.removeItem(key)
}

/** A value of a page that outlives a reload of the app, and goes when the page closes. */
export function useKept<Value>(name: string): ShallowRef<Value | undefined>
export function useKept<Value>(name: string, first: Value): ShallowRef<Value>
export function useKept<Value>(name: string, first?: Value) {
  const key = `${usePage().address}#${name}`
  const written = sessionStorage.getItem(key)
  const value = shallowRef(written === null ? first : (JSON.parse(written) as Value))
  const forget = () => sessionStorage.removeItem(key)
  watch(
    value,
    (kept) => (kept === undefined ? forget() : sessionStorage.setItem(key, JSON.stringify(kept))),
    { flush: 'sync' },
  )
  onUnload(forget)
  return value
}
