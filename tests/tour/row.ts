import type { World } from '../../backend/records/world'
import type { Query } from '../../src/kit/pages/address'
import type { Condition } from './conditions'

/** The stand-in user who opens a page. A guest has not signed in. */
export type Visitor =
  'guest' | 'shopper' | 'merchant' | 'franchise' | 'promoter' | 'newcomer' | 'applicant' | 'supplier'

/** How a page is opened. For most pages the user is enough. */
export type Row =
  | Visitor
  | {
      as: Visitor
      /** The query of the page's address. */
      query?: (world: World) => Query
      /** The record passed by the previous page. */
      handed?: (world: World) => unknown
      /** The phone's storage. */
      stored?: (world: World) => Record<string, unknown>
      /** A condition that rightly hides more than the damaged part. A comment on the row says why. */
      except?: Condition
    }

export const readRow = (row: Row): Exclude<Row, string> => (typeof row === 'string' ? { as: row } : row)
