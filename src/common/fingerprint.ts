import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Stands for a value, and tells nothing of it. */
export const fingerprintOf = (value: unknown) => bytesToHex(sha256(utf8ToBytes(JSON.stringify(value))))
