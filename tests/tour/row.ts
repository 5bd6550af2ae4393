import type { World } from '../../backend/records/world'
import type { Query } from '../../src/kit/pages/address'
import type { Condition } from './conditions'

/** Who opens a page: one of the stand-in's people, or somebody who has not signed in. */
export type Visitor =
  'guest' | 'shopper' | 'merchant' | 'franchise' | 'promoter' | 'newcomer' | 'applicant' | 'supplier'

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
      /** A condition that rightly takes more away than its own place; a comment says why. */
      except?: Condition
    }

export const readRow = (row: Row): Exclude<Row, string> => (typeof row === 'string' ? { as: row } : row)
