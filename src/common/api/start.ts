import type { LinkItem } from './home'
import { mall2 } from './endpoint'

export type StartSlide = Omit<LinkItem, 'id'>

export const startApi = {
  /** The slides that open the app, in their order. */
  listStartSlides: mall2<StartSlide[]>('/api/common/loginUser/startUpImg', { withAuth: false }),
}
