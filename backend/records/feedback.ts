/** Feedback from users. */
export interface Feedback {
  /** Missing for guests. */
  userId: string | undefined
  type: string
  problem: string
  details: string
  phone: string
  pictures: string[]
}
