import type { PushEvents } from '../push'
import { showBanner } from './banner'
import { playedPhone, setPlayedPhone } from './phone'

export interface PushMessage {
  title: string
  text: string
}

/** The stand-in's page of switches sends its messages to the app's windows in the same browser. */
export function playPush({ registered, received, opened }: PushEvents) {
  const line = new BroadcastChannel('push')
  line.onmessage = async ({ data }: MessageEvent<PushMessage>) => {
    if (!playedPhone().notifications) return
    received()
    if (await showBanner(data)) opened()
  }
  const registration = playedPhone().registration || String(Math.random())
  setPlayedPhone({ registration })
  registered(registration)
  return () => line.close()
}
