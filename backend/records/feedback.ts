/** What people tell the mall. */
export interface Feedback {
  /** Nothing for a guest. */
  userId: string | undefined
  type: string
  problem: string
  details: string
  phone: string
  pictures: string[]
  /** By which it is known when it is sent again. */
  key?: string
}
