import { readStored, store } from '../../storage'
import type { PermissionId } from '../permissions'

/** Settings of the simulated phone. */
interface PlayedPhone {
  permissions: Partial<Record<PermissionId, 'granted' | 'refusedForGood'>>
  notifications: boolean
  /** The location service of the whole phone. */
  location: boolean
  /** The last text copied in the app. */
  clipboard: string
  /** The phone's id at the push service. */
  registration: string
  /** The installed version of the app. */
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
