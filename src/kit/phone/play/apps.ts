import type { AppsPlugin } from '../apps'

/** Another app starts this one with `?arguments=…` in the address. */
let text = new URLSearchParams(location.search).get('arguments') ?? ''

export const playedApps: AppsPlugin = {
  launchArguments: async () => ({ text }),
  clearLaunchArguments: async () => void (text = ''),
  launch: async () => {},
}
