import { json, post } from './endpoint'

export const feedbackApi = {
  addFeedback: post<
    null,
    { details: string; phone: string; problem: string; type: number | string; url: string }
  >('/api/feedback/add', json),
}
