import { Capacitor } from '@capacitor/core'

/** Enlarged further, text would no longer fit into the app's bars and grids. */
const largest = 1.3

/** Android enlarges all text as the user has set it, up to 200 %. */
export async function limitTextZoom() {
  if (Capacitor.getPlatform() !== 'android') return
  const { TextZoom } = await import('@capacitor/text-zoom')
  const { value } = await TextZoom.getPreferred()
  await TextZoom.set({ value: Math.min(value, largest) })
}
