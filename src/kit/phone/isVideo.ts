/** First bytes of video files. */
const beginnings = [
  // MP4, MOV and 3GP, but not the pictures and sounds that share their container
  /^.{4}(ftyp(?!hei|mif1|msf1|avi|M4A)|moov|mdat|wide|free|skip)/s,
  // WebM and MKV
  /^.E\xdf\xa3/s,
  /^RIFF.{4}AVI /s,
  /^FLV/,
  // WMV
  /^0&\xb2u/,
  // MPEG, and its transport streams
  /^\W{3}[\xb3\xba]/,
  /^G.{187}G/s,
]

/** Whether a file contains a video, even one that this device cannot play. */
export async function isVideo(path: string) {
  const reader = (await fetch(path)).body?.getReader()
  const bytes = (await reader?.read())?.value ?? []
  // The rest of the file may not fit into memory.
  void reader?.cancel()
  const begin = String.fromCharCode(...bytes.slice(0, 200))
  return beginnings.some((beginning) => beginning.test(begin))
}
