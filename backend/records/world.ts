import { createUsers } from './users'
import { people } from './people'

export type World = ReturnType<typeof createWorld>

/** Everything that the servers know. One record serves all views of it. */
export function createWorld() {
  return {
    /** How the network behaves, set on the page of switches. */
    conditions: { delay: 0, lost: false },
    /** Uploaded files by their name. */
    uploads: new Map<string, File>(),
    users: createUsers(people()),
  }
}
