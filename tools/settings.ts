import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import type { Plugin } from 'vite'
import type { Settings } from '../backend/settings'

/** The settings for the stand-in backend: those in `.env`, without a deployment's own. */
export const standInSettings = parseEnv(
  readFileSync(`${import.meta.dirname}/../.env`, 'utf8'),
) as unknown as Settings & Record<string, string>

/**
 * Uses a deployment's own settings only in builds for users: `npm run build` and `npm run phone`. Everything else, such
 * as the tests, never sends a request to its servers.
 */
export const settings = (): Plugin => ({
  name: 'settings',
  config(_, { mode }) {
    // Variables have priority over all files.
    if (mode !== 'production' && mode !== 'phone') Object.assign(process.env, standInSettings)
  },
})

/** Settings that deployments need not change. No page uses the last two yet. */
const optional =
  /^APP_(IMAGES.*|VERSION_CODE|WECHAT_(SITE|ANDROID_STORE|IOS_STORE)|EMBEDDED_ACTIVITY_CENTER|NEW_SERVICECENTER)$/

function faultOf(value: string, standIn: string, inApp: boolean) {
  if (value === standIn || value.startsWith('/servers/')) return 'belong to the stand-in backend'
  if (!standIn.startsWith('/')) return undefined
  if (inApp && !value.startsWith('https://')) return 'need an address with https:'
  return value.endsWith('/') === standIn.endsWith('/')
    ? undefined
    : 'must end as in .env, with or without "/"'
}

/** Lists the settings with which a build is not ready for users. */
export function warnOfSettings(own: Record<string, string | undefined>, { inApp = false } = {}) {
  const faults: Record<string, string[]> = {}
  for (const [name, standIn] of Object.entries(standInSettings)) {
    const { [name]: value = '' } = own
    const fault = value === standIn && optional.test(name) ? undefined : faultOf(value, standIn, inApp)
    if (fault) (faults[fault] ??= []).push(name)
  }
  for (const [fault, names] of Object.entries(faults))
    console.warn(`NOT FOR USERS: these settings ${fault} (docs/servers.md): ${names.join(', ')}\n`)
}
