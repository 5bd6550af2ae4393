import { bindApi } from '../api/endpoint'
import { signInApi } from '../api/signIn'
import type { Services } from '../services'
import { getStored } from '../stored'

/** Registers this phone for the user's push messages. */
export async function bindPush(services: Services) {
  const registrationId = getStored('registrationID')
  if (registrationId && getStored('token'))
    await bindApi(signInApi, services).bindRegistrationIDWithToken({ registrationId })
}
