import { onTestFinished, vi } from 'vitest'
import { createServices } from '@/common/services'
import type { Stored } from '@/common/stored'
import { clearFeedback, clearPages, notice, openPage, openStorage, setUpPages, stack } from '@/kit'

type Answer = Response | object | string | null

/** Creates the services without the app: pages are only addresses, and each test sets the servers' responses. */
export async function openServices(stored: Partial<Stored> = {}, page = '/pages/home') {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  localStorage.clear()
  sessionStorage.clear()
  for (const [key, value] of Object.entries(stored))
    localStorage.setItem(`mall.${key}`, JSON.stringify(value))
  await openStorage()

  const tabs = ['/pages/home', '/pages/index', '/pages/seeding', '/pages/shopCart']
  setUpPages({
    findRoute: (path) => ({
      path,
      isTab: tabs.includes(path),
      leavesApp: false,
      fade: false,
      signIn: /^\/(pages_user|pages\/shopCart)/.test(path),
      load: async () => ({}),
    }),
    home: '/pages/home',
    onExitPress: () => {},
  })
  await openPage(page, 'reLaunch')
  onTestFinished(() => {
    clearFeedback()
    clearPages()
  })

  /**
   * The next responses, in order; the last one repeats. An `Error` is a network failure, and a pending promise never
   * gets a response.
   */
  let answers: (Answer | Error | Promise<Answer>)[] = [{ code: 200, success: true, data: null, message: '' }]
  const requests: Request[] = []
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    requests.push(new Request(new URL(url, location.href), init))
    const answer = await (answers.length > 1 ? answers.shift()! : answers[0]!)
    if (answer instanceof Error) throw answer
    return answer instanceof Response
      ? answer
      : new Response(typeof answer === 'string' ? answer : JSON.stringify(answer))
  })

  return {
    ...createServices(),
    requests,
    answer: (...given: typeof answers) => void (answers = given),
    notice: () => (notice.kind === 'none' ? '' : notice.text),
    stack: () => stack.map(({ address }) => address),
    /** Advances the clock and runs everything that waits for it. */
    pass: (time = 0) => vi.advanceTimersByTimeAsync(time),
  }
}
