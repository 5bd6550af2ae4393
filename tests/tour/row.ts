import type { World } from '../../backend/records/world'
import type { Query } from '../../src/kit/pages/address'

/** Who opens a page: one of the stand-in's people, or somebody who has not signed in. */
export type Visitor = 'guest' | 'shopper' | 'merchant' | 'franchise' | 'promoter' | 'newcomer'

/** How a page is opened. Mostly its visitor says it all. */
export type Row =
  | Visitor
  | {
      as: Visitor
      /** What stands behind "?" in its address. */
      query?: (world: World) => Query
      /** What its opener hands over. */
      handed?: (world: World) => unknown
      /** What the phone has stored. */
      stored?: (world: World) => Record<string, unknown>
    }

export const readRow = (row: Row) => (typeof row === 'string' ? { as: row } : row)
