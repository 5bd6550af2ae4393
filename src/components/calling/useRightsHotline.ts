import { callPhone, modal } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mineApi } from '@/common/api/mine'
import { dataOf } from '@/common/reply'
import { ensurePermission } from '../permission/ensurePermission'

/** Returns a function that calls the consumer rights hotline. */
export function useRightsHotline() {
  const api = useApi(mineApi)
  return async () => {
    if (!(await ensurePermission('CALL_PHONE'))) return
    const phone = (await dataOf(api.queryRightsHotline({ genre: 1 })))?.[0]?.phone
    if (phone && (await modal({ title: '即将为你拨打消费维权电话', content: phone }))) await callPhone(phone)
  }
}
