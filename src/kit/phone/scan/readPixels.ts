import {
  BarcodeFormat,
  BinaryBitmap,
  DecodeHintType,
  HybridBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from '@zxing/library'

const { QR_CODE, CODE_128, CODE_39, EAN_13 } = BarcodeFormat
const reader = new MultiFormatReader()
reader.setHints(
  new Map<DecodeHintType, unknown>([
    // Codes of the mall, of parcels and of goods. Rarer formats cause false matches.
    [DecodeHintType.POSSIBLE_FORMATS, [QR_CODE, CODE_128, CODE_39, EAN_13]],
    [DecodeHintType.TRY_HARDER, true],
  ]),
)

/** Reads the QR code or bar code in the pixels of a picture; undefined when there is none. */
export function readPixels({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>) {
  const points = new Int32Array(data.buffer, data.byteOffset, width * height)
  const bitmap = new BinaryBitmap(new HybridBinarizer(new RGBLuminanceSource(points, width, height)))
  try {
    return reader.decodeWithState(bitmap).getText()
  } catch {
    return undefined
  }
}
