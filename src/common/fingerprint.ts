import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** A hash that identifies a value without revealing it. */
export const fingerprintOf = (value: unknown) => bytesToHex(sha256(utf8ToBytes(JSON.stringify(value))))
