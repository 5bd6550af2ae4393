import { onScopeDispose } from 'vue'
import { onHide, onShow } from '../pages/page'

/** Pages that currently keep the screen on. */
const wanting = new Set<object>()
let turn = Promise.resolve()

function settle() {
  turn = turn
    .then(async () => {
      const { KeepAwake } = await import('@capacitor-community/keep-awake')
      await (wanting.size ? KeepAwake.keepAwake() : KeepAwake.allowSleep())
    })
    // Browsers may refuse.
    .catch(() => {})
}

/** Keeps the screen on while the page is visible. Call it in the page's setup. */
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
