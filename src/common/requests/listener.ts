import type { Page } from '@/kit'

/**
 * Events of requests that need more than a response, such as an ended sign-in. `createServices` opens the right page,
 * after the requesting page has handled the response.
 */
export interface RequestListener {
  /** The mall has ended the sign-in with this token. */
  signInEnded: (token: string) => void
  /** A server has refused a request of this page without a valid sign-in. */
  signInRequired: (page: Page | undefined) => void
  /** There was no response, maybe because the network is lost. */
  noResponse: () => void
}
