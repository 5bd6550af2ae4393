/** The decoded query of a page's address. */
export type Query = Record<string, string>

/** Builds a page's address. Undefined and null values are left out; all others are encoded. */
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

/** Splits an address into path and query. Relative paths are resolved against the folder of `from`. */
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

/** Links from outside may contain a bare "%". Such a value is used as it is. */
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
