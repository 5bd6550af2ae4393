import { shallowRef } from 'vue'
import { hideLoading, lay, onShow, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { noticesApi, type Notice } from '@/common/api/notices'
import { isSignedIn } from '@/common/navigation'
import { dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import type { ShowPopup } from './usePopupTurns'

/** The latest notice for new users, until it has been read. It shows itself each time the tab does. */
export function useUserNotice(popup: ShowPopup) {
  const api = useApi(noticesApi)
  const { $common } = useApp()
  const unread = shallowRef<Notice>()

  onShow(async () => {
    const notice = isSignedIn() ? await dataOf(api.getNewUserNotice()) : undefined
    unread.value = notice?.isRead === 0 ? notice : undefined
    if (!notice || !unread.value) return
    const { default: UserNotice } = await import('./user-notice.vue')
    const show = () => lay(UserNotice, { text: notice.simpleInfo }, 'close')
    popup('notice', async () => follow(notice, await show()))
  })

  async function follow(notice: Notice, answer: 'open' | 'close') {
    unread.value = undefined
    if (answer === 'close') return void api.readNotice({ noticeId: notice.id })

    showLoading('加载中...')
    const reply = await api.readNotice({ noticeId: notice.id })
    hideLoading()
    if (reply?.success)
      $common.routerJump('/pages/subPackage/home/notices/noticeDetail', 'navigateTo', { data: notice })
    else if (reply) void toast(reply.message)
  }

  return unread
}
