import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Proves to the server that the app itself requests an SMS code. */
export const smsSign = (mobile: string, messageKey: string) =>
  bytesToHex(md5(utf8ToBytes(`${mobile}:${messageKey}`)))
