const plugin = async () => (await import('@capacitor/clipboard')).Clipboard

/** Tells whether the text is on the clipboard: a browser may refuse. */
export async function copyText(text: string) {
  try {
    await (await plugin()).write({ string: text })
    return true
  } catch {
    return false
  }
}

/** The text on the clipboard; the empty text when there is none or the person keeps it. */
export async function copiedText() {
  try {
    return (await (await plugin()).read()).value
  } catch {
    return ''
  }
}
