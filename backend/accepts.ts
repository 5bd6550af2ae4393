import { form, refuse, type Call, type Middleware } from './servers'

/** Whether a field may have this value, which is undefined when the field is missing. */
type Rule = (value: unknown) => boolean

const isMissing = (value: unknown) => value === undefined || value === null
export const matches =
  (pattern: RegExp): Rule =>
  (value) =>
    !isMissing(value) && pattern.test(String(value))

/** Numbers and flags may also be sent as texts, as form fields always are. */
export const oneOf =
  (...values: (string | number | boolean)[]): Rule =>
  (value) =>
    values.some((allowed) => String(allowed) === String(value))
export const optional =
  (rule: Rule): Rule =>
  (value) =>
    isMissing(value) || rule(value)
/** Any text, including an empty one. */
export const text = matches(/^/)
export const id = matches(/^\w+$/)
export const count = matches(/^[1-9]\d*$/)
/** A number that may be 0. */
export const whole = matches(/^\d+$/)
/** In yuan. */
export const money = matches(/^\d+(\.\d+)?$/)
export const phone = matches(/^1\d{10}$/)
/** "2026-05-20 16:16:00" */
export const dateTime = matches(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
/** A text encrypted by the app. */
export const encrypted = matches(/^([\w+/]{4})*[\w+/]{2}(==|[\w+/](=|[\w+/]))$/)
/** A list or record, whose content the route checks. */
export const nested: Rule = (value) => Boolean(value)
/** A record with these fields and no others. */
export const record =
  <Sent extends object>(rules: Rules<Sent>): Rule =>
  (value) =>
    typeof value === 'object' && value !== null && !wrongField(checks(value, rules))

/** Names the first field whose check has failed, as a refusal. For values that depend on other fields and records. */
export function wrongField(checks: Record<string, unknown>) {
  const wrong = Object.keys(checks).find((name) => !checks[name])
  if (wrong) console.warn(`The stand-in has received a wrong value in the field ${wrong}`)
  return wrong && `参数有误：${wrong}`
}

type Rules<Sent> = { [Field in keyof Required<Sent>]: Rule }

function checks<Sent extends object>(sent: object, rules: Rules<Sent>) {
  const fields = sent as Record<string, unknown>
  const unknown = Object.keys(fields).map((field) => [field, field in rules])
  const declared = Object.entries<Rule>(rules).map(([field, allows]) => [field, allows(fields[field])])
  return Object.fromEntries([...unknown, ...declared]) as Record<string, boolean>
}

/**
 * Declares the fields of a request that orders or pays something. Requests with a missing, wrong or unknown field are
 * refused, so that a mistake of the app is noticed here instead of at a real server:
 *
 *     mall.post('/api/counter/order', signedIn, accepts<CounterOrder>({ amount: money, wlStatus: oneOf(0, 1) }), …)
 */
export const accepts =
  <Sent extends object>(
    rules: Rules<Sent>,
    answer: (c: Call, message: string) => Response = refuse,
  ): Middleware =>
  async (c, next) => {
    const wrong = c.var.world.conditions.checksFields && wrongField(checks(form(c), rules))
    if (wrong) return answer(c, wrong)
    await next()
  }

/**
 * Declares fields that only real servers need. The route reads all others. A wrong value is refused in tests. Elsewhere it
 * only prints a warning, since the stand-in can do without it.
 */
export const unused = (rules: Record<string, Rule>): Middleware => {
  const names = Object.keys(rules)
  return async (c, next) => {
    const fields = form<Record<string, unknown>>(c)
    const allowed = names.map((name) => [name, rules[name]!(fields[name])])
    const wrong = c.var.world.conditions.checksFields && wrongField(Object.fromEntries(allowed))
    if (wrong && process.env.VITEST) return refuse(c, wrong)
    await next()
  }
}
