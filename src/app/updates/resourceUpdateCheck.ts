import { installResources, osName } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { versionsApi } from '@/common/api/versions'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { downloadPackage } from './downloadPackage'

/**
 * Installs newer pages and pictures of the running version in the background. Returns whether there were any. Failures
 * are ignored, since the next check tries again.
 */
export async function resourceUpdateCheck(services: Services, runningCode: string) {
  const offer = await dataOf(
    bindApi(versionsApi, services).getNewestResources({
      versionName: runningCode,
      phoneType: osName() === 'android' ? 1 : 2,
    }),
  )
  if (!offer || Number(runningCode) >= Number(offer.appVersionName)) return false
  try {
    await installResources(await downloadPackage(offer), String(offer.appVersionName))
    return true
  } catch (error) {
    console.warn(error)
    return false
  }
}
