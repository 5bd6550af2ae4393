import { mall, mall2 } from './endpoint'

/** A downloadable package. */
export interface PackageOffer {
  downloadUrl: string
  /** SHA-256 of the package, in hexadecimal. @open */
  digest?: string
}

export interface NewestVersion extends PackageOffer {
  /** The version number, such as "1.2.3". `downloadUrl` is its Android package. */
  appVersonName: string
  /** Release notes, as HTML. */
  versonLog: string
  /** The App Store page. */
  iosUrl: string
}

export const versionsApi = {
  getNewestVersion: mall2<NewestVersion | null, { app_type: 0 | 1 }>('/api/common/version'),
  /**
   * Updated pages and pictures for the installed version. `versionName` is the app's version code, `appVersionName` the
   * version of the package.
   */
  getNewestResources: mall<
    (PackageOffer & { appVersionName: number | string }) | null,
    { versionName: string; phoneType: 1 | 2 }
  >('/api/common/appGwtUpdate'),
}
