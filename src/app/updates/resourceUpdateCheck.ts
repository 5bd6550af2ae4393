import { installResources, modal, osName, restartApp } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { versionsApi } from '@/common/api/versions'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { downloadPackage } from './downloadPackage'

/** Brings newer pages and pictures of the running version, unasked. A failure is no matter: the next check tries again. */
export async function resourceUpdateCheck(services: Services, runningCode: string) {
  const offer = await dataOf(
    bindApi(versionsApi, services).getNewestResources({
      versionName: runningCode,
      phoneType: osName() === 'android' ? 1 : 2,
    }),
  )
  if (!offer || Number(runningCode) >= Number(offer.appVersionName)) return
  try {
    await installResources(await downloadPackage(offer), String(offer.appVersionName))
  } catch (error) {
    console.warn(error)
    return
  }
  await modal({ content: '应用资源更新完成！', showCancel: false })
  restartApp()
}
