/** Settings that the stand-in shares with the app: keys of `.env`. */
export interface Settings {
  APP_CIPHER_KEY: string
  APP_CIPHER_IV: string
  APP_MESSAGE_KEY: string
  APP_VOR_TOKEN: string
  APP_PORTAL_APP_ID: string
  APP_MAP_KEY: string
}
