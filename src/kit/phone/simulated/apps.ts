import type { AppsPlugin } from '../apps'

let text = ''

/** In a browser another app starts this one by a link that holds its text. */
export const simulatedLaunchArguments = (given = '') => void (text = given)

export const simulatedApps: AppsPlugin = {
  launchArguments: async () => ({ text }),
  clearLaunchArguments: async () => simulatedLaunchArguments(),
  launch: async () => {},
}
