import { appConfig } from '../settings'

/** The address of a page on the mall's web site. */
export const siteAddress = (page = '') =>
  new URL(`${appConfig.site}#/${page.replace(/^\//, '')}`, location.href).href
