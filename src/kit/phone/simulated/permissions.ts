import { appName } from '../../appName'
import type { PermissionAnswer, PermissionId } from '../permissions'
import { simulatedPhone, setSimulatedPhone } from './phone'
import { simulate } from './simulate'

const uses: Record<PermissionId, string> = {
  WRITE_EXTERNAL_STORAGE: '访问设备上的照片和媒体内容',
  ACCESS_FINE_LOCATION: '获取此设备的位置信息',
  CAMERA: '拍摄照片和录制视频',
  RECORD_AUDIO: '录制音频',
  CALL_PHONE: '拨打电话和管理通话',
}

/** Simulates the phone's permission dialog. The answer is stored, except for a refusal of this time only. */
export async function askSimulatedPermission(id: PermissionId): Promise<PermissionAnswer> {
  const { permissions } = simulatedPhone()
  const stored = permissions[id]
  if (stored) return stored
  const answer = await simulate<PermissionAnswer>(
    '权限请求',
    { 允许: 'granted', 拒绝且不再询问: 'refusedForGood', 拒绝: 'refused' },
    { text: `要允许“${appName}”${uses[id]}吗？` },
  )
  if (answer !== 'refused') setSimulatedPhone({ permissions: { ...permissions, [id]: answer } })
  return answer
}
