import { Capacitor, registerPlugin } from '@capacitor/core'
import { osName } from './os'
import { simulatedApps } from './simulated/apps'
import { simulate } from './simulated/simulate'
import { hasPhone, simulatedBy } from './simulated/standIn'

export interface OtherApp {
  name: string
  /** Its package name on Android. */
  android: string
  /** An address that it answers to on an iPhone: "weixin://". */
  ios: string
}

/** What Capacitor lacks for apps that start one another. An app brings it as a plugin of its own (docs/phone.md). */
export interface AppsPlugin {
  /** The text with which another app has started this one; empty when none did. */
  launchArguments(): Promise<{ text: string }>
  clearLaunchArguments(): Promise<void>
  /** Android: starts an app and hands it values. */
  launch(target: { packageName: string; extras: Record<string, unknown> }): Promise<void>
}

const apps = /* @__PURE__ */ registerPlugin<AppsPlugin>('Apps', {
  web: simulatedBy(async () => simulatedApps),
})

export async function launchArguments() {
  try {
    return (await apps.launchArguments()).text
  } catch {
    // The plugin is not part of this build.
    return ''
  }
}

export const clearLaunchArguments = () => apps.clearLaunchArguments()

/** A browser cannot tell. Where it plays the phone, every app counts as installed until it is launched. */
async function isAppInstalled(app: OtherApp) {
  if (!Capacitor.isNativePlatform()) return hasPhone()
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.canOpenUrl({ url: osName() === 'ios' ? app.ios : app.android })).value
}

/** Starts another app; answers false when it is not installed, and fails when the phone refuses. */
export async function launchApp(app: OtherApp, extras: Record<string, unknown> = {}) {
  if (!(await isAppInstalled(app))) return false
  if (Capacitor.getPlatform() === 'ios') {
    const { AppLauncher } = await import('@capacitor/app-launcher')
    return (await AppLauncher.openUrl({ url: app.ios })).completed
  }
  if (Capacitor.isNativePlatform()) {
    await apps.launch({ packageName: app.android, extras })
    return true
  }
  return simulate(`打开“${app.name}”`, { 打开: true, 未安装此应用: false }, { otherApp: true })
}
