/**
 * Latitude, longitude and sometimes the height: "+31.2304+121.4737+004.000/". MP4 files that an iPhone has converted
 * contain a box "loci" instead, with the name of the place and its coordinates as numbers.
 */
const locations = /[+-]\d\d\.\d+[+-]\d{3}\.\d+[\d.+-]*\/|loci\0{4}..[^\0]*\0.{13}/gs

/**
 * Returns a video without the location where it was recorded. Other files stay as they are. Reads only the part with the
 * metadata, since a whole video may not fit into memory.
 */
export async function withoutLocation(file: Blob) {
  // An MP4 or MOV file is a sequence of boxes. Each begins with its size and its name.
  for (let start = 0, size = 0; start + 16 <= file.size; start += size) {
    const head = new DataView(await file.slice(start, start + 16).arrayBuffer())
    size = head.getUint32(0)
    // Large boxes have their size behind the name.
    if (size === 1) size = head.getUint32(8) * 2 ** 32 + head.getUint32(12)
    if (size < 8) break
    if (head.getUint32(4) !== 0x6d6f6f76 /* moov */) continue
    const metadata = new Uint8Array(await file.slice(start, start + size).arrayBuffer())
    for (const { 0: found, index } of new TextDecoder('latin1').decode(metadata).matchAll(locations))
      metadata.fill(32, index, index + found.length)
    return new Blob([file.slice(0, start), metadata, file.slice(start + size)], { type: file.type })
  }
  return file
}
