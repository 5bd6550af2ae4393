import type { LinkItem } from './home'
import { mall2 } from './endpoint'

export type StartSlide = Omit<LinkItem, 'id'>

export const startApi = {
  /** The slides shown when the app starts, in order. */
  listStartSlides: mall2<StartSlide[]>('/api/common/loginUser/startUpImg', { withAuth: false }),
}
