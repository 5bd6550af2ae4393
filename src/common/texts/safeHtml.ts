import type { DOMPurify } from 'dompurify'
import { topPage } from '@/kit'

let purifier: DOMPurify | undefined
const load = async () => (purifier ??= (await import('dompurify')).default)
// It comes along with the page that shows texts, not after them. The tabs show none: where the app starts with one, what
// that needs goes first.
const delay = topPage()?.route.isTab ? Math.max(0, 3000 - performance.now()) : 0
if (delay) setTimeout(() => load().catch(() => {}), delay)
else load().catch(() => {})

const clean = (purify: DOMPurify, html: string | null | undefined) =>
  purify.sanitize(html ?? '', {
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['id', 'class', 'name'],
    // By which answers of the customer service hand over to a person.
    ADD_ATTR: ['m7_action'],
  })

/** HTML from elsewhere, without anything in it that could act or dress the app. Mostly there at once: so nothing jumps. */
export const safeHtml = (html: string | null | undefined) =>
  purifier ? clean(purifier, html) : load().then((purify) => clean(purify, html))
