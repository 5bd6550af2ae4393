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

/**
 * Page state is stored in `sessionStorage` under the page's id, so that it survives a reload. It is removed when the
 * page closes.
 */
const placeOf = (page: number, name: string) => `page.${page}.${name}`

/** Values that did not fit into the storage. */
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

/** Id for values that belong to no page. They last for the whole browser session. */
const visit = 0
export const readSessionState = (name: string) => readPageState(visit, name)
export const writeSessionState = (name: string, value: unknown) => writePageState(visit, name, value)

function clearPlaces(start: string) {
  const places = Object.keys(sessionStorage).filter((place) => place.startsWith(start))
  for (const place of places) sessionStorage.removeItem(place)
}
export const clearPageState = (page: number) => clearPlaces(placeOf(page, ''))
/** Removes the state of all pages and of the session. */
export const clearAllState = () => clearPlaces('page.')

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
 * A value that survives a reload of the app and is removed when its page closes. Names are unique within a page;
 * `pageStateScope` separates components that a page contains several times.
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
 * A value shared by all pages for the whole session. It is read again whenever the page is shown, and a page that is
 * opened again finds the latest value.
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
