import type { PushEvents } from '../push'
import { showBanner } from './banner'
import { simulatedPhone, setSimulatedPhone } from './phone'

export interface PushMessage {
  title: string
  text: string
}

/** Receives the messages that the stand-in's page of switches sends to windows of the same browser. */
export function simulatePush({ registered, received, opened }: PushEvents) {
  const line = new BroadcastChannel('push')
  line.onmessage = async ({ data }: MessageEvent<PushMessage>) => {
    if (!simulatedPhone().notifications) return
    received()
    if (await showBanner(data)) opened()
  }
  const registration = simulatedPhone().registration || String(Math.random())
  setSimulatedPhone({ registration })
  registered(registration)
  return () => line.close()
}
