import { usePage } from '@/kit'

/**
 * Pages around live rooms and short videos exist twice: in the app's own area and in that of the mini program, which
 * shared cards open. Links stay within each area.
 */
const app = {
  rooms: '/pages_live_app/live_list',
  feed: '/pages_live_app/video/newversionvideo/index',
  player: '/pages_live_app/video/video',
  /** The player for clips opened from the feed or a series. */
  clip: '/pages_live_app/video/video',
  preview: '/pages_live_app/previewVideo',
  messages: '/pages_live_app/message/homepage/index',
  notices: '/pages_live_app/message/ntice/index',
  home: '/pages_live_app/my/index',
  profile: '/pages_live_app/my/userInfo/index',
  follows: '/pages_live_app/followandfans/index',
  /** Whether users can publish, follow others and keep drafts in this area. */
  isWhole: true,
}

const miniProgram: typeof app = {
  rooms: '/pages_live_wx/livelist',
  feed: '/pages_wx_video/video/newversionvideo/index',
  player: '/pages_wx_video/video/singleVideo',
  clip: '/pages_wx_video/video/video',
  preview: '/pages_wx_video/video/previewVideo',
  messages: '/pages_wx_video/message/homepage/index',
  notices: '/pages_wx_video/message/ntice/index',
  home: '/pages_wx_video/my/index',
  profile: '/pages_wx_video/my/userInfo/index',
  follows: '/pages_wx_video/followandfans/index',
  isWhole: false,
}

/** Page addresses of the current page's area. */
export const useLiveArea = () =>
  /^\/pages_(live_wx|wx_video)\//.test(usePage().route.path) ? miniProgram : app
