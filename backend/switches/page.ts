import { Hono } from 'hono'
import { channelsOf } from '../lines'
import { escaped } from '../pictures'
import type { Variables } from '../servers'
import type { World } from '../records/world'

/**
 * A switch on the page `/switches`, which simulates what happens outside the app: a lost network, an expired sign-in, a
 * reviewer, a courier. `run` returns the message to show. Each area adds its own switches; `flipSwitch` runs one, also
 * from tests.
 */
interface Switch {
  group: string
  label: string
  /** Placeholder of an input field whose value is passed to `run`. */
  ask?: string
  run: (world: World, value: string) => string | void
}

const all: Switch[] = []
export const addSwitches = (group: string, added: Omit<Switch, 'group'>[]) =>
  void all.push(...added.map((each) => ({ group, ...each })))

export function flipSwitch(world: World, label: string, value = '') {
  const found = all.find((each) => each.label === label)
  if (!found) throw new Error(`There is no switch "${label}"`)
  const result = found.run(world, value)
  // Wakes waiting requests, so that clients notice changes of the network or their sign-in at once.
  for (const channel of channelsOf(world).values()) channel.wake()
  return result
}

const notes: ((world: World) => { title: string; rows: string[][] })[] = []
/** Adds a table to the page, such as accounts or sent codes. */
export const addNote = (note: (typeof notes)[number]) => void notes.push(note)

const scripts: ((world: World) => string)[] = []
/** Adds a script that runs when the page opens. */
export const addScript = (script: (typeof scripts)[number]) => void scripts.push(script)

export const switches = new Hono<{ Variables: Variables }>()

switches.get('/', (c) => {
  const groups = [...new Set(all.map(({ group }) => group))]
  const done = c.req.query('done')
  const tables = notes.map((note) => note(c.var.world))
  return c.html(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>开关 · 商城后台替身</title><style>
body{max-width:720px;margin:0 auto;padding:24px 16px;font:15px/1.6 system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif;color:#333;background:#f7f5f2}
h1{font-size:22px}h2{margin:28px 0 10px;font-size:16px}form{display:inline-block;margin:0 8px 8px 0}
button{padding:8px 14px;border:1px solid #ddd;border-radius:8px;background:#fff;font:inherit;cursor:pointer}button:hover{border-color:#ffa028}
input{width:11em;padding:8px;border:1px solid #ddd;border-radius:8px;font:inherit}table{width:100%;border-collapse:collapse;background:#fff;border-radius:8px}
td{padding:8px 12px;border-bottom:1px solid #eee}.done{padding:10px 14px;border-radius:8px;background:#e8f7e4}</style>
<h1>商城后台替身</h1>${done ? `<p class="done">${escaped(done)}</p>` : ''}
${groups
  .map(
    (group) =>
      `<h2>${escaped(group)}</h2>${all
        .filter((each) => each.group === group)
        .map(
          ({ label, ask }) =>
            `<form method="post"><input type="hidden" name="label" value="${escaped(label)}">${ask ? `<input name="value" placeholder="${escaped(ask)}"> ` : ''}<button>${escaped(label)}</button></form>`,
        )
        .join('')}`,
  )
  .join('')}
${tables
  .map(
    ({ title, rows }) =>
      `<h2>${escaped(title)}</h2><table>${rows.map((row) => `<tr>${row.map((cell) => `<td>${escaped(cell)}</td>`).join('')}</tr>`).join('')}</table>`,
  )
  .join('')}<script>${scripts.map((script) => script(c.var.world)).join(';')}</script></html>`)
})

switches.post('/', async (c) => {
  const fields = await c.req.formData()
  const label = String(fields.get('label'))
  const result = flipSwitch(c.var.world, label, String(fields.get('value') ?? '')) ?? `${label}：完成`
  return c.redirect(`/switches?done=${encodeURIComponent(result)}`)
})

/** The stored state after signing in as a seeded user, for tests and screenshots. */
switches.get('/people/:name', (c) => {
  const { users } = c.var.world
  const user = users.all.find((person) => person.name === c.req.param('name'))
  return user ? c.json(users.storedSignIn(user)) : c.notFound()
})
