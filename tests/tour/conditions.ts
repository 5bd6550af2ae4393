import {
  withDamagedRows,
  withoutAmounts,
  withoutFields,
  withoutLists,
  withoutRecords,
  withoutTexts,
} from './damage'
import { fromOtherServer } from './otherServer'

/** Changes the response from `path`. `main` is the path whose response provides most of the page's text. */
type Answers = (answer: Response, path: string, main: string) => Response | Promise<Response>

const lose = () => Promise.reject(new TypeError('Failed to fetch'))

const refuse = (code: number, message: string) => () =>
  Response.json({ code, success: false, data: null, message })

/** Applies a change to the payload of a response. */
const payload =
  (change: (data: unknown) => unknown): Answers =>
  async (answer) => {
    const envelope = (await answer.json()) as { data: unknown }
    return Response.json({ ...envelope, data: change(envelope.data) })
  }

/** What networks and servers do to the responses of a page. */
const conditions = {
  /** Unchanged, but slow enough to see the page while it loads. */
  async 'as it is'(answer, path) {
    const { success, message } = (await answer.clone().json()) as { success?: boolean; message?: string }
    if (success === false) console.error(`${path} refuses: ${message}`)
    await new Promise((done) => setTimeout(done, 3000))
    return answer
  },
  'from another server': fromOtherServer,
  /** Missing texts are empty, so they hide nothing else. */
  'without texts': payload(withoutTexts),
  /** Missing prices, stock and balances hide nothing else, and never show as NaN. */
  'without amounts': payload(withoutAmounts),
  'with lost responses': lose,
  'with its main response alone': (answer, path, main) => (path === main ? answer : lose()),
  'with refusals': refuse(500, '系统繁忙，请稍后再试'),
  'after the sign-in has ended': refuse(1011004, '登录已过期，请重新登录'),
} satisfies Record<string, Answers>

/** Damages to the records in the responses. */
const damages = {
  'without data': payload(() => null),
  'without fields': payload(withoutFields),
  'with null for lists': payload(withoutLists),
  'with null for records': payload(withoutRecords),
  'with damaged rows': payload(withDamagedRows),
} satisfies Record<string, Answers>

export type Condition = keyof typeof conditions | keyof typeof damages

export const isDamage = (condition: Condition) => condition in damages

export const allConditions = Object.entries({ ...conditions, ...damages }) as [Condition, Answers][]
