import type { User } from '../../backend/records/users'
import type { World } from '../../backend/records/world'

/** What can be read on the screen: a text, a label or a placeholder. */
export type Words = string | RegExp

/** What a person does where the screen offers it. */
export type Step = {
  /** Only on this page. */
  on?: string
  /** Only as long as this cannot be read. */
  unless?: Words
  /** In the card in which this stands. */
  beside?: string
  /** In a foreign page, such as a bank's. */
  framed?: true
  /** The mishaps happen here. */
  risky?: true
} & (
  | { tap: Words }
  /** Taps what is not chosen yet. */
  | { choose: Words }
  /** Types what does not stand there yet. What is new each time, such as a code, a function gives. */
  | { fill: Words; with: string | ((world: World, user: User) => string | undefined) }
)

/**
 * Something that people do in the app, and that must be done once, whatever happens on the way. It stands beside the
 * pages that it leads through, in a file `NAME.journey.ts`:
 *
 *   export default {
 *     as: 'merchant',
 *     start: '/pages_shop/myShop/utilities/integral/withdraw',
 *     steps: [{ fill: '请输入金额', with: '100' }, { tap: '确认', risky: true }],
 *     end: '提现申请成功',
 *     made: ({ book }) => book.withdrawals.map(({ amount }) => amount),
 *   } satisfies Journey
 *
 * Of its steps, the first that the screen offers is the next one: so whoever is led astray finds the way again.
 */
export interface Journey {
  /** One of the stand-in's people. */
  as: string
  start: string
  steps: Step[]
  /** By what he sees that it is done. Without it, he is through when there is nothing left to do. */
  end?: Words
  /** All of its kind that has been done, each with what must be right about it. */
  made: (world: World) => unknown[]
}

/** How it is told of. */
export const labelOf = (step: Step) => String(wordsOf(step)).replace(/^\/\^?|\$?\/$/g, '')

export const wordsOf = (step: Step) => ('tap' in step ? step.tap : 'choose' in step ? step.choose : step.fill)
