const units = ['B', 'KB', 'MB', 'GB']

/** Formats a number of bytes: 512B, 1.50KB, 3.20MB. */
export function sizeText(bytes: number) {
  const step = Math.min(units.length - 1, Math.floor(Math.log2(Math.max(1, bytes)) / 10))
  return `${step ? (bytes / 1024 ** step).toFixed(2) : bytes}${units[step]}`
}
