const purifier = () => import('dompurify')
// It comes along with the page that shows texts, not after them.
purifier().catch(() => {})

/** HTML from elsewhere, without anything in it that could act or dress the app. */
export async function safeHtml(html: string | null | undefined) {
  const { default: purify } = await purifier()
  return purify.sanitize(html ?? '', {
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
    FORBID_ATTR: ['id', 'class', 'name'],
  })
}
