import { download, type Transfer } from '@/kit'
import type { PackageOffer } from '@/common/api/versions'

/** Why a package cannot be installed although the network works. The message is for the user. */
export class PackageError extends Error {
  override name = 'PackageError'
}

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
    throw new PackageError('安装包的下载地址不安全（非https），无法更新，请联系客服')
  const { statusCode, path } = await download({ url: url.href, ...options })
  if (statusCode !== 200) throw new PackageError(`安装包暂时无法下载，请稍后再试（${statusCode}）`)
  if (digest && (await digestOf(path)) !== digest.toLowerCase())
    throw new PackageError('安装包校验失败，请重新下载')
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
