import { hasUpdates, openLayer, modal, osName, reloadApp, runningVersion } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { versionsApi } from '@/common/api/versions'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { isVersionNewer } from '@/common/versions'
import { resourceUpdateCheck } from './resourceUpdateCheck'

/**
 * Asks for the newest version and offers it when it is newer than the running one. Without one, newer pages and
 * pictures of the running version come by themselves. `turn` waits until the person may be interrupted.
 */
export async function getUpEditionInfo(services: Services, turn: () => Promise<void>) {
  const newest = await dataOf(
    bindApi(versionsApi, services).getNewestVersion({ app_type: osName() === 'ios' ? 1 : 0 }),
  )
  if (!newest) return
  const running = await runningVersion()
  if (isVersionNewer(newest.appVersonName, running.name)) {
    // At hand before the turn comes: no other greeting slips in between.
    const { default: Dowloadup } = await import('./dowloadup.vue')
    await turn()
    await openLayer(Dowloadup, { newest }, undefined)
  } else if (hasUpdates() && (await resourceUpdateCheck(services, running.code))) {
    await turn()
    await modal({ content: '应用资源更新完成！', showCancel: false })
    reloadApp()
  }
}
