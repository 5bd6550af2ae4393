import type { Component } from 'vue'
import { openLazyLayer } from '../../loadCode'
import { whileInOtherApp } from '../foreground'
import { requirePhone } from './standIn'

export interface SimulationDetails {
  /** In yuan, shown large. */
  amount?: string
  text?: string
  picture?: string
  icon?: Component
  /** The brand colour of the service. */
  colour?: string
  /** Another app comes to the foreground: the page below is hidden, and shown again afterwards. */
  otherApp?: boolean
}

let decided: string[] = []

/** Answers the next simulated screens in advance, each with the text of a choice. For tests. */
export const willChoose = (...choices: string[]) => void (decided = choices)

/**
 * Simulates a phone service that a browser lacks: shows the phone's screen for it and lets the user choose the result.
 * A back press and a tap outside the sheet select the last choice.
 *
 *   const outcome = await simulate('微信支付', { 支付: 'paid', 取消: 'cancelled' }, { amount: '12.00' })
 */
export async function simulate<Outcome>(
  title: string,
  choices: Record<string, Outcome>,
  { otherApp = false, ...details }: SimulationDetails = {},
): Promise<Outcome> {
  requirePhone()
  const chosen = () => choose(title, choices, details)
  return otherApp ? whileInOtherApp(chosen) : chosen()
}

async function choose<Outcome>(title: string, choices: Record<string, Outcome>, details: SimulationDetails) {
  const texts = Object.keys(choices)
  const outcomes = Object.values(choices)
  const next = decided.shift()
  if (next !== undefined) {
    if (!texts.includes(next)) throw new Error(`"${title}" offers ${texts.join(', ')}, not "${next}"`)
    return outcomes[texts.indexOf(next)] as Outcome
  }
  const chosen = await openLazyLayer(
    undefined,
    () => import('./PlaySheet.vue'),
    { title, choices: texts, ...details },
    texts.length - 1,
  )
  return outcomes[chosen] as Outcome
}
