import { resolveObjectURL } from 'node:buffer'
import { fireEvent, within } from '@testing-library/vue'
import { onTestFinished, vi } from 'vitest'
import { nextTick, watch } from 'vue'
import type { PageRoute } from '@/app/routes'
import { startApp } from '@/app/start'
import { serverClock } from '@/common/serverClock'
import {
  navigateBack,
  notice,
  pages,
  stack,
  store,
  emitPageEvent,
  topPage,
  willChoose,
  type Page,
} from '@/kit'
import { createBackend } from '../backend'
import { flipSwitch } from '../backend/switches/page'
import { phoneInUse } from '../tools/phoneInUse'
import { createFileStore } from './fileStore'
import { atServers, setPhoneAhead } from './phoneClock'
import { SentByFetch } from './sentByFetch'

interface Options {
  /** Name of a stand-in user. */
  as?: string
  /** Initial storage of the phone. */
  stored?: Record<string, unknown>
  /** Ends of paths. The next response from each is lost. */
  lost?: string[]
  /** Changes or replaces the servers' responses. */
  answers?: (answer: Response, path: string) => Response | Promise<Response>
  /** Handles the app's requests. `send` passes a request on to the servers. */
  intercept?: (request: Request, send: () => Promise<Response>) => Promise<Response>
  /** Seconds by which the phone's clock is ahead of the servers', or behind when negative. */
  phoneAhead?: number
}

const fields = 'input, textarea, select'

const isLoading = ({ loading, place }: Page) =>
  loading === 'running' || (loading === 'waiting' && place === 'top')

/** Waits until a check passes. There is no timeout while a page's code is still being compiled. */
async function until<Answer>(check: () => Answer): Promise<Answer> {
  try {
    return await vi.waitFor(check, { timeout: 10_000, interval: 10 })
  } catch (error) {
    if (pages.some(isLoading)) return until(check)
    throw error
  }
}

/**
 * Opens a page of the whole app with a fresh stand-in backend, in this process. The returned functions read and tap
 * like a user: on the top page, its popups and the app's dialogs and toasts.
 */
export async function openApp(
  address: string,
  {
    as,
    stored = {},
    lost = [],
    answers,
    intercept = (_, send) => send(),
    phoneAhead,
    ...unknownOptions
  }: Options = {},
) {
  for (const option of Object.keys(unknownOptions))
    throw new Error(`openApp has no option called "${option}"`)
  // The clock runs as usual, and `pass` advances it.
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  })
  const backend = createBackend(import.meta.env)
  if (phoneAhead) setPhoneAhead(phoneAhead)
  const { world } = backend
  const requests: { path: string; body: string }[] = []
  const open = new Set<Request>()
  /**
   * Wrong fields that the servers have refused. The app shows nothing when a request fails silently. Where a test
   * changes the responses, the app may have taken a wrong value from one.
   */
  const wrongFields: string[] = []
  async function ask(request: Request) {
    const reply = await atServers(() => backend.fetch(request))
    const isJson = reply.headers.get('content-type')?.includes('json')
    const [, field] = (isJson && /参数有误：(\w+)/.exec(await reply.clone().text())) || []
    if (field && !answers) wrongFields.push(`${field} of ${new URL(request.url).pathname}`)
    return reply
  }
  let runs = 0
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const run = runs
    const file = resolveObjectURL(String(input))
    if (file) return new Response(await file.arrayBuffer(), { headers: { 'content-type': file.type } })
    const request = new Request(new URL(String(input), location.href), init)
    const path = new URL(request.url).pathname
    // Long polls stay open until there is a message. Tests do not wait for them.
    const isLine = /\/(lines\/hear|live\/\d+\/offers)$/.test(path)
    if (!isLine) requests.push({ path, body: await request.clone().text() })
    // The app may have ended while the body was being read.
    if (!isLine && run === runs) open.add(request)
    try {
      const reply = await intercept(request, () => ask(request))
      // An app that has been closed or reloaded no longer receives responses.
      if (run !== runs) return await new Promise<never>(() => {})
      const at = lost.findIndex((end) => path.endsWith(end))
      if (at >= 0) lost.splice(at, 1)
      if (at >= 0 || reply.headers.has('x-network')) throw new TypeError('Failed to fetch')
      // Requests of the simulated phone itself are not the app's.
      const isPhoneRequest = /^\/(files|servers\/(lines|live))\//.test(path)
      return answers && !isPhoneRequest ? await answers(reply, path) : reply
    } finally {
      open.delete(request)
    }
  })
  vi.stubGlobal('XMLHttpRequest', SentByFetch)
  vi.stubGlobal('indexedDB', createFileStore())

  localStorage.clear()
  const user = world.users.all.find((person) => person.name === as)
  if (as && !user) throw new Error(`There is no stand-in user called ${as}`)
  const storage = { ...phoneInUse, ...(user && world.users.storedSignIn(user)), ...stored }
  for (const [key, value] of Object.entries(storage))
    localStorage.setItem(`mall.${key}`, JSON.stringify(value))

  willChoose()
  const root = document.body.appendChild(document.createElement('div'))
  let app = await startApp(root, address)
  await until(() => {
    if (pages.some(isLoading)) throw new Error(`${address} is still loading`)
  })
  await nextTick()
  const close = async () => {
    // An import that is cut off here would fail in the following tests.
    await vi.dynamicImportSettled()
    runs++
    app.stop()
    root.remove()
  }
  onTestFinished(async () => {
    await close()
    sessionStorage.clear()
    serverClock.offset = 0
    if (wrongFields.length) throw new Error(`The servers have refused ${wrongFields.join(', ')}`)
  })

  /** The top page's element. */
  const page = () => document.querySelector<HTMLElement>(`[data-page="${topPage()?.id}"]`)!
  const feedback = () => document.querySelector<HTMLElement>('.feedback')!
  /** Dialogs come first: the page below may have a button with the same text. */
  const screen = () =>
    [feedback(), page()?.querySelector<HTMLElement>('.overlays'), page()].flatMap((part) =>
      part ? within(part) : [],
    )

  /** Texts of toasts since the last touch. On a busy machine, a toast may be gone before a test looks for it. */
  const toasts = new Set<string>()
  onTestFinished(
    watch(notice, ({ kind, text }) => void (kind === 'toast' && toasts.add(text)), { flush: 'sync' }),
  )
  const hasToasted = (what: string | RegExp) =>
    [...toasts].some((text) => (typeof what === 'string' ? text === what : what.test(text)))

  /** Elements below another layer, or in a closing one, can be seen but not tapped. */
  const isCovered = (element: Element) => element.closest('[inert], .page-overlay-leave-active') !== null

  /** The advertisement may cover the home tab at any time, and other popups wait until it is closed. */
  const closeAdvertisement = () =>
    page().querySelector<HTMLElement>('.popup-frame > [aria-label="关闭"]')?.click()

  async function find(what: string | RegExp, reachable = false, isField = false) {
    return until(() => {
      for (const part of screen()) {
        const found = [
          ...part.queryAllByText(what),
          ...part.queryAllByLabelText(what),
          ...part.queryAllByPlaceholderText(what),
        ].filter((element) => !isField || element.matches(fields))
        const free = found.find((element) => !isCovered(element))
        if (free ?? (!reachable && found[0])) return free ?? found[0]!
      }
      if (!reachable && hasToasted(what)) return feedback()
      closeAdvertisement()
      throw new Error(
        `${isField ? 'The field ' : ''}"${what}" is not on the screen:\n${feedback().textContent} ${page()?.textContent}`,
      )
    })
  }

  const touch = async (what: string | RegExp | Element, isField = false) => {
    const element = what instanceof Element ? what : await find(what, true, isField)
    toasts.clear()
    return element
  }

  const at = (path: string) =>
    until(() => {
      const now = topPage()?.address
      if (now !== path && now?.split('?')[0] !== path) throw new Error(`The page is ${now}, not ${path}`)
    })

  /** Ends the app without closing its pages. */
  async function endRun() {
    runs++
    open.clear()
    // Lets the app process the responses that it has already received.
    await vi.advanceTimersByTimeAsync(0)
    // Nothing that the app was waiting for happens any more.
    const now = Date.now()
    vi.clearAllTimers()
    vi.setSystemTime(now)
    for (const page of pages) page.place = 'leaving'
    for (const lost of [stack, pages]) lost.splice(0)
  }

  return {
    /** The stand-in's records. */
    backend: world,
    get services() {
      return app.services
    },
    /** The app's requests, oldest first. */
    requests,
    /** Loses the next response from a path with this end. */
    lose: (end: string) => void lost.push(end),
    /** Runs a switch of the stand-in, by its label on the page `/switches`. */
    flipSwitch: (label: string, value?: string) => atServers(() => flipSwitch(world, label, value)),
    page,
    /** Waits until a text, label or placeholder is on the screen. */
    see: (what: string | RegExp) => find(what),
    /** Waits until a text has disappeared. */
    async gone(what: string | RegExp) {
      await until(() => {
        if (screen().some((part) => part.queryAllByText(what).length))
          throw new Error(`"${what}" is still there`)
      })
      toasts.clear()
    },
    async tap(what: string | RegExp | Element) {
      await fireEvent.click(await touch(what))
    },
    async fill(field: string | RegExp | Element, value: string) {
      const element = await touch(field, true)
      if (!element.matches(fields)) throw new Error(`Nothing can be typed into ${element.outerHTML}`)
      await fireEvent.update(element, value)
    },
    /** Waits until the page with this address is on top. */
    at,
    /** Signs in another stand-in user on the same phone, and opens a page. */
    async switchUser(name: string, address: string, stored: Record<string, unknown> = {}) {
      const next = world.users.all.find((person) => person.name === name)!
      app.services.$store.unLogin()
      app.services.$store.forgetFormer()
      for (const [key, value] of Object.entries({ ...world.users.storedSignIn(next), ...stored }))
        store(key, value)
      app.services.$store.login()
      app.services.$common.routerJump(address, 'reLaunch')
      await at(address)
    },
    /** Signs in again after the sign-in has expired, and returns to the page below. */
    async signInAgain() {
      await at('/pages_login/index')
      // When it opens after the sign-in, the login page returns by itself.
      await find('请输入手机号')
      for (const [key, value] of Object.entries(world.users.storedSignIn(user!))) store(key, value)
      await navigateBack()
    },
    stack: () => stack.map((each) => each.address),
    back: () => navigateBack(),
    /** Reloads the app, like a phone that had dropped it from memory. */
    async reload() {
      const entries = stack.map(({ id, address }) => ({ id, address }))
      await endRun()
      app = await startApp(root, address, entries)
    },
    /** Ends the app with its session, like a phone does after a while, and starts it at its home page. */
    async restart() {
      await endRun()
      sessionStorage.clear()
      app = await startApp(root, '/pages/home')
    },
    reachBottom: () => emitPageEvent(topPage()!, 'reachBottom'),
    async pullDown() {
      const { path, style } = topPage()!.route as PageRoute
      if (!style.refresh) throw new Error(`${path} is declared without \`refresh\``)
      await Promise.all(emitPageEvent(topPage()!, 'pullDownRefresh'))
    },
    /** Advances the clock. */
    pass: (time: number) => vi.advanceTimersByTimeAsync(time),
    /** Advances the clock until all requests and imports have finished and the page has rendered. */
    async settle() {
      for (let quiet = 0; quiet < 3; quiet++) {
        await vi.advanceTimersByTimeAsync(100)
        await vi.dynamicImportSettled()
        if (open.size || pages.some(isLoading)) quiet = 0
      }
      await nextTick()
    },
    close,
  }
}
