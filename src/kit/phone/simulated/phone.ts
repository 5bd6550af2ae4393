import { readStored, store } from '../../storage'
import type { PermissionId } from '../permissions'

/** What the person has set on the played phone. */
interface PlayedPhone {
  permissions: Partial<Record<PermissionId, 'granted' | 'refusedForGood'>>
  notifications: boolean
  /** The location service of the whole phone. */
  location: boolean
  /** What the app has copied last. */
  clipboard: string
  /** Its id with the push service. */
  registration: string
  /** The version of the app that it has installed. */
  installed: string
}

const asNew: PlayedPhone = {
  permissions: {},
  notifications: true,
  location: true,
  clipboard: '',
  registration: '',
  installed: '',
}

export const simulatedPhone = (): PlayedPhone => ({ ...asNew, ...(readStored('playedPhone') || undefined) })

export const setSimulatedPhone = (changed: Partial<PlayedPhone>) =>
  store('playedPhone', { ...simulatedPhone(), ...changed })
