import type { AppsPlugin } from '../apps'

let text = ''

/** In a browser another app starts this one by a link that holds its text. */
export const playLaunchArguments = (given = '') => void (text = given)

export const playedApps: AppsPlugin = {
  launchArguments: async () => ({ text }),
  clearLaunchArguments: async () => playLaunchArguments(),
  launch: async () => {},
}
