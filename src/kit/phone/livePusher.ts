import { registerPlugin } from '@capacitor/core'
import { rectOf, showBeneath, type PictureRect } from './livePlayer'
import { isSimulated } from './simulated/standIn'

/** Beauty settings from 0 to 9 each, and one filter with a strength from 0 to 10. */
export interface Beauty {
  buffing: number
  natural: number
  hazy: number
  brightening: number
  rosy: number
  filter?: string
  filterStrength: number
}

/** Films and sends a live stream. Provided by a native plugin of its own (docs/phone.md). */
export interface LivePusherPlugin {
  /** Throws when the module for live streams does not work at all. */
  startCamera(camera: { rect: PictureRect; isFront: boolean }): Promise<{ status: boolean }>
  switchCamera(camera: { isFront: boolean }): Promise<{ status: boolean }>
  updatePusherView(view: { rect: PictureRect }): Promise<void>
  setBeauty(beauty: Beauty): Promise<void>
  /**
   * Reports the upload's state: 2 while it works, 0 when the connection is lost, which recovers by itself; null when
   * the call itself failed.
   */
  startPush(stream: { url: string }, tell: (event: { status: 0 | 2 } | null) => void): Promise<string>
  stopPush(): Promise<void>
  destroyPusher(): Promise<void>
}

export interface LiveCamera {
  /** Switches to the other camera. Returns whether it worked. */
  turn: () => Promise<boolean>
  beautify: (beauty: Beauty) => void
  fit: () => void
  /** Sends the stream to an address until the returned function is called. `tell` reports whether it arrives. */
  push: (url: string, tell: (arrives: boolean) => void) => () => void
  close: () => void
}

const pusher = /* @__PURE__ */ registerPlugin<LivePusherPlugin>('LivePusher')

/**
 * Opens camera and microphone, and shows the picture in an empty element of the page. Resolves to undefined without a
 * camera, and throws when the phone's module for live streams does not work.
 */
export async function openLiveCamera(place: HTMLElement): Promise<LiveCamera | undefined> {
  if (isSimulated()) return (await import('./simulated/livePusher')).openSimulatedCamera(place)
  let isFront = true
  const cover = showBeneath(place)
  let isOpen = false
  try {
    isOpen = (await pusher.startCamera({ rect: rectOf(place), isFront })).status
  } finally {
    if (!isOpen) cover()
  }
  if (!isOpen) return undefined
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
