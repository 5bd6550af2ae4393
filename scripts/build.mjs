/** Builds the browser version for users. */
import { installPackages } from './packages.mjs'

process.chdir(`${import.meta.dirname}/..`)
installPackages()

const { build, loadEnv } = await import('vite')
const { register } = await import('tsx/esm/api')
register()
const { addAppPictures } = await import('../tools/appPictures.ts')
const { warnOfSettings } = await import('../tools/settings.ts')

console.log('Building the app …')
const settings = loadEnv('production', '.', 'APP_')
await build({ mode: 'production', logLevel: 'warn', build: { outDir: 'dist' } })
await addAppPictures('dist', settings)

console.log(`
  dist/ contains the browser version.
`)
warnOfSettings(settings)
