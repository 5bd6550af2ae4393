import type { User } from '../../backend/records/users'
import type { World } from '../../backend/records/world'

/** A text, label or placeholder on the screen. */
export type Words = string | RegExp

/** An action that is taken when the screen offers it. */
export type Step = {
  /** Only on pages whose address starts like this. */
  on?: string
  /** Only while this text is not on the screen. */
  unless?: Words
  /** On the card that contains this text. */
  beside?: string
  /** In a frame with a third-party page, such as a bank's. */
  framed?: true
  /** Faults are injected into this step. */
  risky?: true
} & (
  | { tap: Words }
  /** Taps an option that is not selected yet. */
  | { choose: Words }
  /** Fills in a field. A function provides values that differ each time, such as SMS codes. */
  | { fill: Words; with: string | ((world: World, user: User) => string | undefined) }
)

/**
 * A task in the app that must be done exactly once, whatever faults occur. It is a file `NAME.journey.ts` beside its
 * pages:
 *
 *   export default {
 *     as: 'merchant',
 *     start: '/pages_shop/myShop/utilities/integral/withdraw',
 *     steps: [{ fill: '请输入金额', with: '100' }, { tap: '确认', risky: true }],
 *     end: '提现申请成功',
 *     made: ({ book }) => book.withdrawals.map(({ amount }) => amount),
 *   } satisfies Journey
 *
 * The first step that the screen offers is always the next one, so a walk recovers after it has been sent to another
 * page.
 */
export interface Journey {
  /** Name of a stand-in user. */
  as: string
  start: string
  steps: Step[]
  /** The text that confirms the end. Without it, the journey ends when no step is left. */
  end?: Words
  /** Returns all records of the kind that the journey creates, with the values that must be correct. */
  made: (world: World) => unknown[]
  /** Whether `npm test` injects the worst faults too, as it should for money. Otherwise, only `npm run faults` does. */
  isAlwaysTested?: true
  /** The app cannot look up the result, so a retry after a lost response relies on idempotency keys. */
  needsKeys?: true
}

/** The step's name in reports. */
export const labelOf = (step: Step) => String(wordsOf(step)).replace(/^\/\^?|\$?\/$/g, '')

export const wordsOf = (step: Step) => ('tap' in step ? step.tap : 'choose' in step ? step.choose : step.fill)
