import { Capacitor, registerPlugin } from '@capacitor/core'
import { isSimulated } from './simulated/standIn'

/** Position of a native picture in px. It is drawn beneath the app's pages. */
export interface PictureRect {
  x: number
  y: number
  w: number
  h: number
}

/** Plays live streams. Provided by a native plugin of its own (docs/phone.md). */
export interface LivePlayerPlugin {
  /** Reports when the stream starts, and each time it stops or fails to start; null when the call itself failed. */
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
  /** Resizes the picture after its container has changed size. */
  fit: () => void
  /** Browsers play no sound before the first tap. */
  readonly isSilent: boolean
  sound: () => void
  /** Called while the page is covered. */
  pause: () => void
  /** Returns whether the stream continues. If not, start it again. */
  resume: () => boolean
  stop: () => void
}

const player = /* @__PURE__ */ registerPlugin<LivePlayerPlugin>('LivePlayer')
/** The element that uses the phone's only player. A page opened above takes it over. */
let playing: HTMLElement | undefined

/**
 * Shows a live stream in an empty element of the page. `tell` is called when the picture starts and when it stops;
 * after a stop, call this function again. `undefined` means that the phone's player does not work at all.
 */
export async function playLive(
  place: HTMLElement,
  rtmpUrl: string,
  tell: (isPlaying: boolean | undefined) => void,
): Promise<LivePicture> {
  if (isSimulated()) return (await import('./simulated/livePlayer')).showPicture(place, rtmpUrl, tell)
  playing = place
  let cover = showBeneath(place)
  await player.startPlay({ rtmpUrl, rect: rectOf(place) }, (event) =>
    tell(event ? event.eventType === 'onPlayBeginEvt' : undefined),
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

/** Position of an element once its page has stopped sliding in. */
export function rectOf(place: HTMLElement): PictureRect {
  const { x, y, width: w, height: h } = place.getBoundingClientRect()
  const [page, phone] = ['.page', '.phone'].map((frame) => place.closest(frame)!.getBoundingClientRect())
  return { x: x - page!.x + phone!.x, y: y - page!.y + phone!.y, w, h }
}

/**
 * Makes the backgrounds of the app and of this page transparent (style.css), so that the native picture beneath shows
 * through, until the returned function is called. Pages above keep their backgrounds.
 */
export function showBeneath(place: HTMLElement) {
  const covering = [document.documentElement, place.closest('.page')]
  for (const element of covering) element?.toggleAttribute('data-beneath', Capacitor.isNativePlatform())
  return () => covering.forEach((element) => element?.removeAttribute('data-beneath'))
}
