import { shallowRef } from 'vue'
import { openLayer, onShow, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { noticesApi, type UserNotice } from '@/common/api/notices'
import { isSignedIn } from '@/common/signIn/user'
import { dataOf } from '@/common/reply'
import { useNoticeOpening } from '@/components/notices/useNoticeOpening'
import type { ShowPopup } from './usePopupQueue'

/** Returns the latest notice for new users until it has been read. It pops up each time the tab is shown. */
export function useUserNotice(popup: ShowPopup) {
  const page = usePage()
  const api = useApi(noticesApi)
  const open = useNoticeOpening()
  const unread = shallowRef<UserNotice>()

  onShow(async () => {
    const notice = isSignedIn() ? await dataOf(api.getNewUserNotice()) : undefined
    unread.value = notice?.isRead === 0 ? notice : undefined
    if (!notice || !unread.value) return
    const { default: NoticePopup } = await import('./user-notice.vue')
    const show = () => openLayer(page, NoticePopup, { text: notice.simpleInfo }, undefined)
    popup('notice', async () => follow(notice, await show()))
  })

  function follow(notice: UserNotice, answer: 'open' | 'close' | undefined) {
    // The user has left the notice, so it pops up again.
    if (!answer) return
    unread.value = undefined
    if (answer === 'open') return open(notice)
    void api.dismissNotice({ noticeId: notice.id })
  }

  return unread
}
