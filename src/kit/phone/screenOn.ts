import { onScopeDispose } from 'vue'
import { onHide, onShow } from '../pages/page'

/** The pages that want it now. */
const wanting = new Set<object>()
let turn = Promise.resolve()

function settle() {
  turn = turn
    .then(async () => {
      const { KeepAwake } = await import('@capacitor-community/keep-awake')
      await (wanting.size ? KeepAwake.keepAwake() : KeepAwake.allowSleep())
    })
    // Browsers need not agree.
    .catch(() => {})
}

/** Keeps the screen on while the page shows, for live rooms: `keepScreenOn()` in its setup. */
export function keepScreenOn() {
  const own = {}
  const letGo = () => {
    if (wanting.delete(own)) settle()
  }
  onShow(() => {
    wanting.add(own)
    settle()
  })
  onHide(letGo)
  onScopeDispose(letGo)
}
