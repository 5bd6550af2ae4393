/** A comment on a short video; of a reply, `parentId` is the comment under which it stands. */
export interface CommentPlace {
  id: string
  parentId?: string
}

/** A list may move while somebody reads it, and bring a row again. */
export const eachOnce = <Row extends { id: string }>(rows: (Row | undefined)[]) => [
  ...new Map(rows.flatMap((row) => (row ? [[row.id, row] as const] : []))).values(),
]
