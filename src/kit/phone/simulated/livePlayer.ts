import type { LivePicture } from '../livePlayer'
import { askStream, gathered } from './liveCalls'

/** In ms. How often a viewer of a recorded video checks that the room is still live. */
const looking = 6_000

/**
 * Shows the stream of another browser over WebRTC; the stand-in backend only connects the two. Rooms of seeded anchors
 * play a video.
 */
export function showPicture(
  place: HTMLElement,
  stream: string,
  tell: (isPlaying: boolean) => void,
): LivePicture {
  const video = document.createElement('video')
  Object.assign(video, { playsInline: true, disablePictureInPicture: true })
  place.replaceChildren(video)
  const connection = new RTCPeerConnection()
  let isStopped = false
  let timer: ReturnType<typeof setTimeout>
  const say = (isPlaying: boolean) => isStopped || tell(isPlaying)

  let rests = false
  async function play() {
    if (rests) return
    await video.play().catch(() => {
      video.muted = true
      return video.play().catch(() => {})
    })
  }

  connection.ontrack = ({ streams: [pictures] }) => {
    if (!pictures || video.srcObject === pictures) return
    video.srcObject = pictures
    void play()
  }
  connection.onconnectionstatechange = () => {
    if (connection.connectionState === 'connected') say(true)
    if (['disconnected', 'failed'].includes(connection.connectionState)) say(false)
  }

  async function call() {
    connection.addTransceiver('video', { direction: 'recvonly' })
    connection.addTransceiver('audio', { direction: 'recvonly' })
    await connection.setLocalDescription(await connection.createOffer())
    const answer = await ask(await gathered(connection))
    if (typeof answer === 'number') return say(false)
    if ('video' in answer) return follow(answer.video)
    return connection.setRemoteDescription({ type: 'answer', sdp: answer.sdp })
  }
  const ask = (sdp: string) => askStream<{ sdp: string } | { video: string }>(stream, 'call', { sdp })

  async function follow(address: string) {
    connection.close()
    if (isStopped) return
    Object.assign(video, { src: address, loop: true })
    await play()
    say(true)
    const look = async () => {
      if (typeof (await ask('')) === 'number') return say(false)
      if (!isStopped) timer = setTimeout(look, looking)
      return undefined
    }
    timer = setTimeout(look, looking)
  }
  call().catch(() => say(false))

  return {
    fit() {},
    get isSilent() {
      return video.muted
    },
    sound: () => void (video.muted = false),
    pause() {
      rests = true
      video.pause()
    },
    resume() {
      rests = false
      void play()
      return true
    },
    stop() {
      isStopped = true
      clearTimeout(timer)
      connection.close()
      video.srcObject = null
      // A browser keeps the loaded part of a video in memory until its source is removed.
      video.removeAttribute('src')
      video.load()
      video.remove()
    },
  }
}
