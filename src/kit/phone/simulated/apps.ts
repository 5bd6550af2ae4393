import type { AppsPlugin } from '../apps'

let text = ''

/** In a browser, another app starts this one with a link that contains its text. */
export const simulatedLaunchArguments = (given = '') => void (text = given)

export const simulatedApps: AppsPlugin = {
  launchArguments: async () => ({ text }),
  clearLaunchArguments: async () => simulatedLaunchArguments(),
  launch: async () => {},
}
