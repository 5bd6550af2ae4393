const wide = 360

/** The first frame of a local video as a data URL, or an empty text when the phone cannot decode it. */
export async function videoFrame(path: string) {
  const video = document.createElement('video')
  video.muted = video.playsInline = true
  video.preload = 'auto'
  try {
    await new Promise((done, fail) => {
      video.onseeked = done
      video.onerror = fail
      // The very first frame is often black. Phones without autoplay only decode a frame after seeking.
      video.onloadedmetadata = () => (video.currentTime = Math.min(0.1, video.duration / 2))
      video.src = path
    })
    const canvas = document.createElement('canvas')
    canvas.width = wide
    canvas.height = Math.round((wide * video.videoHeight) / video.videoWidth)
    canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', 0.7)
  } catch (error) {
    console.warn(`${path} shows no picture`, error)
    return ''
  } finally {
    video.removeAttribute('src')
    video.load()
  }
}
