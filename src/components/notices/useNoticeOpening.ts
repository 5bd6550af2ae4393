import { hideLoading, showLoading, toast, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { noticesApi, type UserNotice } from '@/common/api/notices'
import { useApp } from '@/common/services'
import { useSubmit } from '../useSubmit'

/** Opens a notice of the mall and marks it as read. */
export function useNoticeOpening() {
  const api = useApi(noticesApi)
  const { $common } = useApp()
  const page = usePage()
  return useSubmit(async (notice: UserNotice) => {
    showLoading('加载中...')
    const reply = await api.readNotice({ noticeId: notice.id })
    hideLoading()
    // The user may have left the page in the meantime.
    if (page.place !== 'top') return
    if (reply?.success)
      $common.routerJump('/pages/subPackage/home/notices/noticeDetail', 'navigateTo', { data: notice })
    else if (reply) void toast(reply.message)
  })
}
