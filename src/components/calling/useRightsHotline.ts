import { callPhone, modal, toast, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mineApi } from '@/common/api/mine'
import { resultOf } from '@/common/reply'
import { ensurePermission } from '../permission/ensurePermission'

/** Returns a function that calls the consumer rights hotline. */
export function useRightsHotline() {
  const api = useApi(mineApi)
  const page = usePage()
  return async () => {
    if (!(await ensurePermission('CALL_PHONE'))) return
    const { reply, failure } = await resultOf(api.queryRightsHotline({ genre: 1 }))
    const phone = reply?.data?.[0]?.phone
    if (!phone) return void toast(failure?.message || '暂时查不到消费维权电话，请稍后再试')
    if (await modal(page, { title: '即将为你拨打消费维权电话', content: phone })) await callPhone(phone)
  }
}
