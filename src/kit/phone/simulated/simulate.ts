import type { Component } from 'vue'
import { openLazyLayer } from '../../layers'
import { whileInOtherApp } from '../foreground'
import { requirePhone } from './standIn'

export interface SimulationDetails {
  /** In yuan, shown large. */
  amount?: string
  text?: string
  picture?: string
  icon?: Component
  /** The colour by which people know the service. */
  colour?: string
  /** Another app comes to the front meanwhile: the page below hears that it is hidden, and shown again. */
  otherApp?: boolean
}

let decided: string[] = []

/** Decides the next played screens beforehand, each by the text of its choice. For tests. */
export const willChoose = (...choices: string[]) => void (decided = choices)

/**
 * Plays a service of the phone that a browser does not have: shows the phone's screen for it and lets the person
 * choose how it ends. A back press and a tap beside the sheet take the last choice.
 *
 *   const outcome = await play('微信支付', { 支付: 'paid', 取消: 'cancelled' }, { amount: '12.00' })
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
    () => import('./PlaySheet.vue'),
    { title, choices: texts, ...details },
    texts.length - 1,
  )
  return outcomes[chosen] as Outcome
}
