import { download } from '@/kit'
import type { PackageOffer } from '@/common/api/versions'

/**
 * Downloads a package that the phone will install. It must come over a safe connection, and be the one that the
 * server has named. Gives its path on this device.
 */
export function downloadPackage(
  { downloadUrl, digest }: PackageOffer,
  onProgress?: (percent: number) => void,
) {
  const url = new URL(downloadUrl, location.href)
  if (url.protocol !== 'https:' && url.origin !== location.origin)
    return { done: Promise.reject(new Error(`${url.origin} is no safe source`)), abort() {} }
  const { done, abort } = download(url.href, onProgress)
  return { done: check(done, digest), abort }
}

async function check(done: ReturnType<typeof download>['done'], digest: string | undefined) {
  const { statusCode, path } = await done
  if (statusCode !== 200) throw new Error(`The package came with status ${statusCode}`)
  if (digest && (await digestOf(path)) !== digest.toLowerCase())
    throw new Error('The package is not the one that was offered')
  return path
}

async function digestOf(path: string) {
  const { sha256 } = await import('@noble/hashes/sha2.js')
  const { bytesToHex } = await import('@noble/hashes/utils.js')
  return bytesToHex(sha256(new Uint8Array(await (await fetch(path)).arrayBuffer())))
}
