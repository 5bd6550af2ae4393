import {
  hasPermission,
  modal,
  openAppSettings,
  osName,
  requestPermission,
  openLazyLayer,
  type PermissionId,
} from '@/kit'
import { permissionText, type Asking } from './permissionTexts'

/**
 * Whether the app may use something of the phone. Asks where it must, with the reason; after a refusal for good it
 * offers the phone's settings. Live rooms ask in their own name.
 *
 *   if (await askPermission('CAMERA')) scan()
 */
export async function askPermission(id: PermissionId, asking: Asking = 'Tavix') {
  if (await hasPermission(id)) return true
  const answer =
    // An iPhone shows the reason in its own question.
    osName() === 'ios'
      ? await requestPermission(id)
      : await openLazyLayer(() => import('./system-permission.vue'), { id, asking }, 'refused')
  if (answer === 'refusedForGood') void offerSettings(permissionText(id, asking).name)
  return answer === 'granted'
}

async function offerSettings(name: string) {
  const agreed = await modal({
    title: '温馨提示',
    content: `还没有${name}权限，立即去设置开启？`,
    confirmText: '去设置',
    cancelColor: '#666',
    confirmColor: '#000',
  })
  if (agreed) await openAppSettings()
}
