import type { Failure } from '@/common/reply'

/**
 * The text of a button that repeats a failed request, or opens login when the sign-in has ended: the server's reason if
 * there is one, else `text`.
 */
export const retryText = ({ reason, message }: Failure, text = '加载失败') =>
  reason === 'signedOut' ? '登录已失效，点击重新登录' : `${(reason !== 'lost' && message) || text}，点击重试`
