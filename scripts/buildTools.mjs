/** The tools and settings of all builds for users. Missing packages are installed first. */
import { installPackages } from './packages.mjs'

process.chdir(`${import.meta.dirname}/..`)
installPackages()

const { build, loadEnv } = await import('vite')
const { register } = await import('tsx/esm/api')
register()
export const { addAppPictures } = await import('../tools/appPictures.ts')
export const { warnOfSettings } = await import('../tools/settings.ts')

export { build }
export const settings = loadEnv('production', '.', 'APP_')
