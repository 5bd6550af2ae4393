/** Builds the browser version for users. */
import { addAppPictures, build, settings, warnOfSettings } from './buildTools.mjs'

console.log('Building the app …')
await build({ mode: 'production', logLevel: 'warn', build: { outDir: 'dist' } })
await addAppPictures('dist', settings)

console.log(`
  dist/ contains the browser version.
`)
warnOfSettings(settings)
