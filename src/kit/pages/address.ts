/** What stands behind "?" in a page's address, decoded. */
export type Query = Record<string, string>

/** Writes a page's address. Missing values are left out; all others are encoded. */
export function addressOf(
  path: string,
  query: Record<string, string | number | boolean | null | undefined> = {},
) {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
  if (!pairs.length) return path
  return `${path}${path.includes('?') ? '&' : '?'}${pairs.join('&')}`
}

/** Reads an address into the page's path and query; a relative one starts from the folder of `from`. */
export function readAddress(address: string, from = '/') {
  const [written = '', ...rest] = address.split('?')
  return { path: resolvePath(written, from), query: readQuery(rest.join('?')) }
}

export function readQuery(text: string): Query {
  const query: Query = {}
  for (const pair of text.replace(/#.*$/, '').split('&')) {
    if (!pair) continue
    const at = pair.indexOf('=')
    const [key, value] = at < 0 ? [pair, ''] : [pair.slice(0, at), pair.slice(at + 1)]
    query[decode(key)] = decode(value)
  }
  return query
}

/** Links from outside may hold a bare "%": such a value is taken as it stands. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function resolvePath(path: string, from: string) {
  if (path.startsWith('/')) return path
  const steps = from.split('/').slice(1, -1)
  for (const step of path.split('/')) {
    if (step === '..') steps.pop()
    else if (step && step !== '.') steps.push(step)
  }
  return `/${steps.join('/')}`
}
