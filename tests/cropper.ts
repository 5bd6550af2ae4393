/**
 * Replaces the package that displays a picture to crop, which waits for the picture to load. The test environment loads
 * none: `vi.mock('cropperjs', () => import('./cropper'))`
 */
export default class {
  constructor(_: Element, { ready }: { ready: () => void }) {
    ready()
  }
  getData = () => ({ x: 0, y: 0, width: 1, height: 1, rotate: 0 })
  getCanvasData = () => ({ naturalWidth: 1, naturalHeight: 1 })
  destroy() {}
}
