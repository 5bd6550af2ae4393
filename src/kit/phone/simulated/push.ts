import type { PushEvents } from '../push'
import { showBanner, type PushMessage } from './banner'
import { simulatedPhone, setSimulatedPhone } from './phone'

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
