import { Capacitor, registerPlugin } from '@capacitor/core'
import { isSimulated } from './simulated/standIn'

/** Where a phone's own picture stands, in px. It lies beneath the app's pages. */
export interface PictureRect {
  x: number
  y: number
  w: number
  h: number
}

/** Plays live pictures. An app brings it as a plugin of its own (docs/phone.md). */
export interface LivePlayerPlugin {
  /** Tells when pictures come, and each time that they stop or do not come; nothing when it has failed. */
  startPlay(
    stream: { rtmpUrl: string; rect: PictureRect },
    tell: (event: { eventType: 'onPlayBeginEvt' | 'onNetDisconnectErr' } | null) => void,
  ): Promise<string>
  updatePlayerView(view: { rect: PictureRect }): Promise<void>
  pause(): Promise<void>
  resume(): Promise<void>
  stopPlay(): Promise<void>
}

export interface LivePicture {
  /** It fills the place anew after that has changed its size. */
  fit: () => void
  /** Browsers let nothing sound before the first tap. */
  readonly isSilent: boolean
  sound: () => void
  /** It rests while its page is covered. */
  pause: () => void
  /** Tells whether it goes on; if not, it is to be called for again. */
  resume: () => boolean
  stop: () => void
}

const player = /* @__PURE__ */ registerPlugin<LivePlayerPlugin>('LivePlayer')
/** The place that has the phone's one player: a page that lies over another takes it. */
let playing: HTMLElement | undefined

/**
 * Shows what is pushed to an address in a place of the page, which holds nothing else. `tell` hears when pictures come,
 * and when they stop coming: then it is to be called again.
 */
export async function playLive(
  place: HTMLElement,
  rtmpUrl: string,
  tell: (isPlaying: boolean) => void,
): Promise<LivePicture> {
  if (isSimulated()) return (await import('./simulated/livePlayer')).showPicture(place, rtmpUrl, tell)
  playing = place
  let cover = showBeneath(place)
  await player.startPlay({ rtmpUrl, rect: rectOf(place) }, (event) =>
    tell(event?.eventType === 'onPlayBeginEvt'),
  )
  return {
    fit: () => void player.updatePlayerView({ rect: rectOf(place) }),
    isSilent: false,
    sound() {},
    pause() {
      cover()
      void player.pause()
    },
    resume() {
      if (playing !== place) return false
      cover = showBeneath(place)
      void player.resume()
      return true
    },
    stop() {
      if (playing !== place) return
      playing = undefined
      cover()
      void player.stopPlay()
    },
  }
}

/** Where a place of a page stands once that has come to rest: it may still be sliding in. */
export function rectOf(place: HTMLElement): PictureRect {
  const { x, y, width: w, height: h } = place.getBoundingClientRect()
  const [page, phone] = ['.page', '.phone'].map((frame) => place.closest(frame)!.getBoundingClientRect())
  return { x: x - page!.x + phone!.x, y: y - page!.y + phone!.y, w, h }
}

/**
 * Lets the phone's own picture show through the grounds of the app and of this page (style.css), until the returned
 * function is called. Pages that lie over it keep theirs.
 */
export function showBeneath(place: HTMLElement) {
  const grounds = [document.documentElement, place.closest('.page')]
  for (const ground of grounds) ground?.toggleAttribute('data-beneath', Capacitor.isNativePlatform())
  return () => grounds.forEach((ground) => ground?.removeAttribute('data-beneath'))
}
