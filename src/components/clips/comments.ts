import type { ClipComment } from '@/common/api/clipComments'

/** The position of a comment. Replies have the id of their parent comment in `parentId`. */
export interface CommentPlace {
  id: string
  parentId?: string
}

export const isAt = (id: string | undefined, comment: ClipComment) => id !== undefined && id === comment.id
