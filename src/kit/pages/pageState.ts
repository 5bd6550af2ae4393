import {
  computed,
  inject,
  onScopeDispose,
  shallowRef,
  warn,
  watch,
  type InjectionKey,
  type Ref,
  type ShallowRef,
} from 'vue'
import { onShow, usePage, type Page } from './page'

/** What a page keeps over a reload of the app stands in the browser's session under the page's id, until it closes. */
const placeOf = (page: number, name: string) => `page.${page}.${name}`

/** What a full storage has not taken. */
const unwritten = new Map<string, unknown>()

export function readPageState(page: number, name: string): unknown {
  const place = placeOf(page, name)
  if (unwritten.has(place)) return unwritten.get(place)
  const written = sessionStorage.getItem(place)
  return written === null ? undefined : JSON.parse(written)
}

export function writePageState(page: number, name: string, value: unknown) {
  const place = placeOf(page, name)
  unwritten.delete(place)
  try {
    if (value === undefined) sessionStorage.removeItem(place)
    else sessionStorage.setItem(place, JSON.stringify(value))
  } catch (error) {
    unwritten.set(place, value)
    console.warn(`A reload will lose "${name}" of a page`, error)
  }
}

/** What belongs to no page alone, and lasts as long as the browser's window or the app. */
const visit = 0
export const readSessionState = (name: string) => readPageState(visit, name)
export const writeSessionState = (name: string, value: unknown) => writePageState(visit, name, value)

export function clearPageState(page: number) {
  for (const place of Object.keys(sessionStorage))
    if (place.startsWith(placeOf(page, ''))) sessionStorage.removeItem(place)
}

/**
 * Separates the state of components that a page contains several times, such as the order of each of its goods:
 * `provide(pageStateScope, 'order 1201')` applies to all components below.
 */
export const pageStateScope: InjectionKey<string> = Symbol('pageStateScope')

/** The names that each open page uses. */
const namesInUse = new WeakMap<Page, Set<string>>()

/** Warns when a page uses a name twice: the two values would overwrite each other. */
function reserveName(page: Page, name: string) {
  const names = namesInUse.get(page) ?? new Set()
  if (names.has(name)) warn(`${page.route.path} uses the page state "${name}" twice`)
  namesInUse.set(page, names.add(name))
  onScopeDispose(() => names.delete(name))
}

/**
 * A value of a page that outlives a reload of the app, and goes when the page closes. A page uses each name once;
 * `pageStateScope` separates components that it contains several times.
 */
export function usePageState<Value>(name: string): ShallowRef<Value | undefined>
export function usePageState<Value>(name: string, first: Value): ShallowRef<Value>
export function usePageState<Value>(kept: string, first?: Value) {
  const page = usePage()
  const part = inject(pageStateScope, undefined)
  const name = part ? `${part}.${kept}` : kept
  if (import.meta.env.DEV) reserveName(page, name)
  const value = shallowRef((readPageState(page.id, name) as Value | undefined) ?? first)
  watch(value, (now) => page.place !== 'leaving' && writePageState(page.id, name, now), { flush: 'sync' })
  return value
}

/**
 * A value that pages share for the whole visit: whoever closes a page and opens it again finds it there, with what the
 * closed one has still learnt.
 */
export function useSessionState<Value>(name: string, first: Value): Ref<Value> {
  const read = () => (readSessionState(name) as Value | undefined) ?? first
  const value = shallowRef(read())
  onShow(() => void (value.value = read()))
  return computed({
    get: () => value.value,
    set(now) {
      writeSessionState(name, now)
      value.value = now
    },
  })
}
