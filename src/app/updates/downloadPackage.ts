import { download, type Transfer } from '@/kit'
import type { PackageOffer } from '@/common/api/versions'

/**
 * Downloads a package for the phone to install, and returns its path. Requires a secure connection, and checks the
 * server's digest.
 */
export async function downloadPackage(
  { downloadUrl, digest }: PackageOffer,
  options?: Pick<Transfer, 'onProgress' | 'signal'>,
) {
  const url = new URL(downloadUrl, location.href)
  if (url.protocol !== 'https:' && url.origin !== location.origin)
    throw new Error(`${url.origin} is no safe source`)
  const { statusCode, path } = await download({ url: url.href, ...options })
  if (statusCode !== 200) throw new Error(`The package came with status ${statusCode}`)
  if (digest && (await digestOf(path)) !== digest.toLowerCase())
    throw new Error('The package is not the one that was offered')
  return path
}

async function digestOf(path: string) {
  const { sha256 } = await import('@noble/hashes/sha2.js')
  const { bytesToHex } = await import('@noble/hashes/utils.js')
  const digest = sha256.create()
  for (const reader = (await fetch(path)).body!.getReader(); ;) {
    const { done, value } = await reader.read()
    if (done) return bytesToHex(digest.digest())
    digest.update(value)
  }
}
