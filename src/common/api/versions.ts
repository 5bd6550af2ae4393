import { mall, mall2 } from './endpoint'

/** A package to download. */
export interface PackageOffer {
  downloadUrl: string
  /** SHA-256 of the package in hexadecimal digits, where the server gives it. */
  digest?: string
}

export interface NewestVersion extends PackageOffer {
  /** Dotted; `downloadUrl` is its package for Android. */
  appVersonName: string
  /** What is new, as HTML. */
  versonLog: string
  /** Its page in the App Store. */
  iosUrl: string
}

export const versionsApi = {
  getNewestVersion: mall2<NewestVersion | null, { app_type: 0 | 1 }>('/api/common/version'),
  /** New pages and pictures for the running version. `versionName` is its code; the reply's is that of the package. */
  getNewestResources: mall<
    (PackageOffer & { appVersionName: number | string }) | null,
    { versionName: string; phoneType: 1 | 2 }
  >('/api/common/appGwtUpdate'),
}
