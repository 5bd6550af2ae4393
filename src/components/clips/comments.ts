import type { ClipComment } from '@/common/api/clipComments'

/** A comment on a short video; of a reply, `parentId` is the comment under which it stands. */
export interface CommentPlace {
  id: string
  parentId?: string
}

/** Addresses hold texts, records perhaps numbers. */
export const isAt = (id: string | undefined, comment: ClipComment) => id !== undefined && id === comment.id
