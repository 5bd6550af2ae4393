/** For what can wait until the screen has answered a tap. */
export function afterPaint(run: () => void) {
  const frame = requestAnimationFrame(() => {
    clearTimeout(late)
    setTimeout(run)
  })
  // Nothing is painted of a hidden app.
  const late = setTimeout(() => {
    cancelAnimationFrame(frame)
    run()
  }, 500)
}
