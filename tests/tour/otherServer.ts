import { $encryptParamsText, tryDecrypt } from '@/common/cipher'

/**
 * Rewrites a response as another server would send it: numbers as strings, ids as numbers, flags as "0" and "1", and no
 * empty records and lists. The app must treat both the same.
 */
export async function fromOtherServer(response: Response, path: string) {
  // Other responses are read by the simulated phone, not by the app.
  if (!/^\/servers\/(?!service\/center\/chat\/)/.test(path)) return response
  const envelope = (await response.json()) as { data?: unknown }
  return Response.json({ ...envelope, data: rewrite(envelope.data) ?? null })
}

function rewrite(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (typeof value === 'boolean') return value ? '1' : '0'
  if (typeof value === 'string') {
    const encrypted = tryDecrypt(value)
    if (encrypted) return $encryptParamsText(JSON.stringify(rewrite(encrypted)))
    return /^[1-9]\d{0,14}$/.test(value) ? Number(value) : value
  }
  if (!value || !Object.keys(value).length) return undefined
  if (Array.isArray(value)) return value.map(rewrite)
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, rewrite(field)]))
}
