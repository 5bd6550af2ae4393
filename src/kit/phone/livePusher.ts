import { registerPlugin } from '@capacitor/core'
import { rectOf, showBeneath, type PictureRect } from './livePlayer'
import { isSimulated } from './simulated/standIn'

/** Beauty from 0 to 9 each, and one filter with its strength from 0 to 10. */
export interface Beauty {
  buffing: number
  natural: number
  hazy: number
  brightening: number
  rosy: number
  filter?: string
  filterStrength: number
}

/** Films and sends live pictures. An app brings it as a plugin of its own (docs/phone.md). */
export interface LivePusherPlugin {
  startCamera(camera: { rect: PictureRect; isFront: boolean }): Promise<{ status: boolean }>
  switchCamera(camera: { isFront: boolean }): Promise<{ status: boolean }>
  updatePusherView(view: { rect: PictureRect }): Promise<void>
  setBeauty(beauty: Beauty): Promise<void>
  /**
   * Tells whether what is filmed arrives: 2 when it does, 0 when the line has broken, which comes back by itself;
   * nothing when it has failed.
   */
  startPush(stream: { url: string }, tell: (event: { status: 0 | 2 } | null) => void): Promise<string>
  stopPush(): Promise<void>
  destroyPusher(): Promise<void>
}

export interface LiveCamera {
  /** Whether the other camera films now. */
  turn: () => Promise<boolean>
  beautify: (beauty: Beauty) => void
  fit: () => void
  /** Sends it to an address until the returned function is called. `tell` hears whether it arrives. */
  push: (url: string, tell: (arrives: boolean) => void) => () => void
  close: () => void
}

const pusher = /* @__PURE__ */ registerPlugin<LivePusherPlugin>('LivePusher')

/** Opens the camera and the microphone, and shows what they film in a place of the page, which holds nothing else. */
export async function openLiveCamera(place: HTMLElement): Promise<LiveCamera> {
  if (isSimulated()) return (await import('./simulated/livePusher')).openSimulatedCamera(place)
  let isFront = true
  const cover = showBeneath(place)
  const { status } = await pusher.startCamera({ rect: rectOf(place), isFront })
  if (!status) {
    cover()
    throw new Error('无法打开摄像头')
  }
  return {
    async turn() {
      const turned = await pusher.switchCamera({ isFront: !isFront })
      if (turned.status) isFront = !isFront
      return turned.status
    },
    beautify: (beauty) => void pusher.setBeauty(beauty),
    fit: () => void pusher.updatePusherView({ rect: rectOf(place) }),
    push(url, tell) {
      void pusher.startPush({ url }, (event) => tell(event?.status === 2))
      return () => void pusher.stopPush()
    },
    close() {
      cover()
      void pusher.destroyPusher()
    },
  }
}
