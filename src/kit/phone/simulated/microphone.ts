import type { Microphone } from '../recorder'

const rate = 8000

/** Replaces the microphone where the browser has none: records a humming voice. */
export function hum(): Microphone {
  const began = Date.now()
  return { stop: async () => wave(Math.ceil(((Date.now() - began) / 1000) * rate)) }
}

/** A WAV file with the given number of samples. */
function wave(length: number) {
  const file = new DataView(new ArrayBuffer(44 + length))
  const write = (at: number, text: string) =>
    [...text].forEach((letter, index) => file.setUint8(at + index, letter.charCodeAt(0)))
  write(0, 'RIFF')
  file.setUint32(4, 36 + length, true)
  write(8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, rate, true)
  file.setUint32(28, rate, true)
  file.setUint16(32, 1, true)
  file.setUint16(34, 8, true)
  write(36, 'data')
  file.setUint32(40, length, true)
  for (let at = 0; at < length; at++) {
    const time = at / rate
    const pitch = 180 + 20 * Math.sin(time * 5)
    file.setUint8(44 + at, 128 + 30 * Math.sin(2 * Math.PI * pitch * time) * Math.abs(Math.sin(time * 6)))
  }
  return new Blob([file], { type: 'audio/wav' })
}
