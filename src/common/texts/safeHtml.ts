import type { DOMPurify } from 'dompurify'
import { topPage } from '@/kit'

let purifier: DOMPurify | undefined
const load = async () => (purifier ??= (await import('dompurify')).default)
// Load the sanitizer together with the first page, so that texts can be rendered without a delay. The tabs show no such
// texts: if the app starts with a tab, its own requests go first.
const delay = topPage()?.route.isTab ? Math.max(0, 3000 - performance.now()) : 0
if (delay) setTimeout(() => load().catch(() => {}), delay)
else load().catch(() => {})

const clean = (purify: DOMPurify, html: string | null | undefined) =>
  purify.sanitize(html ?? '', {
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['id', 'class', 'name'],
    // Links in answers of the customer service use this attribute to hand the chat over to a person.
    ADD_ATTR: ['m7_action'],
  })

/**
 * Sanitizes HTML from servers: removes scripts, forms and style sheets, and the ids and classes that the app's own
 * styles could match. Inline styles remain. Returns a string once the sanitizer has loaded, so that the layout does not
 * jump, and a promise before that.
 */
export const safeHtml = (html: string | null | undefined) =>
  purifier ? clean(purifier, html) : load().then((purify) => clean(purify, html))
