import { version } from '../../package.json'

/** What the stores and servers offer of the app: at first, nothing newer than what runs. */
export const createReleases = () => ({
  /** Newest version of the whole app. */
  app: version,
  /** Code of the newest package of pages and pictures. */
  resources: 0,
})
