import {
  clearLaunchArguments,
  failureText,
  hideLoading,
  launchApp,
  launchArguments,
  showLoading,
  toast,
  wait,
  type OtherApp,
} from '@/kit'
import { readRecord } from '@/common/readRecord'
import type { Services } from '@/common/services'
import { appConfig } from '@/common/settings'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** Code of the sibling app's last request that was answered. */
    AppLoginCode: string
  }
}

const sibling: OtherApp = {
  name: 'Dornik',
  android: appConfig.pnameDornikAnd,
  ios: appConfig.siblingIosAddress,
}

/**
 * The sibling app starts this one to sign its user in. Returns the user's authorization together with the request's
 * code.
 */
export async function crossAppAuthorize({ $http }: Services) {
  const request = readRequest(await launchArguments())
  const user = currentUser()
  // The user may still sign in: the next time the app is shown, it tries again.
  if (!request || request.AppCode === getStored('AppLoginCode') || !user || !user.token) return
  setStored('AppLoginCode', request.AppCode)
  if (request.type !== 'vrellogin') return

  showLoading('授权中...')
  const reply = await $http('/api/omryuser/vrelAuthorize', 'POST')
  hideLoading()
  if (!reply) return
  void toast(reply.data.message)
  if (!reply.data.success) return
  await wait(1000)
  await clearLaunchArguments()
  try {
    const launched = await launchApp(sibling, {
      AppCode: request.AppCode,
      type: 'retrun_vrellogin',
      pname: appConfig.pnameVrelAnd,
      authentication: reply.data.data,
    })
    if (!launched) void toast('app未安装')
  } catch (error) {
    void toast(failureText(error, '无法打开应用'))
  }
}

function readRequest(text: string) {
  const { AppCode, type } = readRecord<{ AppCode?: unknown; type?: unknown }>(text) ?? {}
  return AppCode ? { AppCode: String(AppCode), type } : undefined
}
