/** What people tell the mall. */
export interface Feedback {
  /** Nothing for a guest. */
  userId: string | undefined
  type: string
  problem: string
  details: string
  phone: string
  pictures: string[]
}
