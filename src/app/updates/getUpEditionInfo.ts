import { osName, runningVersion, showLayer } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { versionsApi } from '@/common/api/versions'
import { dataOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { isVersionNewer } from '@/common/versions'
import { resourceUpdateCheck } from './resourceUpdateCheck'

/**
 * Asks for the newest version and offers it when it is newer than the running one. Without one, newer pages and
 * pictures of the running version come by themselves.
 */
export async function getUpEditionInfo(services: Services) {
  const newest = await dataOf(
    bindApi(versionsApi, services).getNewestVersion({ app_type: osName() === 'ios' ? 1 : 0 }),
  )
  if (!newest) return
  const running = await runningVersion()
  if (isVersionNewer(newest.appVersonName, running.name))
    await showLayer(() => import('./dowloadup.vue'), { newest }, undefined)
  else await resourceUpdateCheck(services, running.code)
}
