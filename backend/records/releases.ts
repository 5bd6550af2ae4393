import { version } from '../../package.json'

/** Available updates of the app. At first there are none. */
export const createReleases = () => ({
  /** Newest version of the whole app. */
  app: version,
  /** Code of the newest package of pages and pictures. */
  resources: 0,
})
