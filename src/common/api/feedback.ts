import { json, postOnce } from './endpoint'

export const feedbackApi = {
  addFeedback: postOnce<
    null,
    {
      details: string
      phone: string
      problem: string
      type: number | string
      url: string
    }
  >('/api/feedback/add', json),
}
