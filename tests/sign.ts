import { fireEvent } from '@testing-library/vue'
import { vi } from 'vitest'

/** Stubs canvas and image decoding, which this process lacks, so that every picture resolves. */
export function stubCanvas() {
  const context = new Proxy({}, { get: () => () => ({ width: 0 }), set: () => true })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) =>
    done(new Blob(['picture'], { type: 'image/png' })),
  )
  HTMLImageElement.prototype.decode = async () => {}
}

/** Draws a stroke on the open signature pad. Call `stubCanvas()` before the pad opens. */
export async function sign() {
  const paper = await vi.waitUntil(() => document.querySelector('.signature-pad canvas'))
  await fireEvent.pointerDown(paper, { pointerId: 1, isPrimary: true, buttons: 1, clientX: 10, clientY: 10 })
  await fireEvent.pointerUp(window, { pointerId: 1, isPrimary: true, clientX: 60, clientY: 60 })
}
