/** Runs work that can wait until the screen has responded to a tap. */
export function afterPaint(run: () => void) {
  const frame = requestAnimationFrame(() => {
    clearTimeout(late)
    setTimeout(run)
  })
  // A hidden app paints nothing, so the frame may never come.
  const late = setTimeout(() => {
    cancelAnimationFrame(frame)
    run()
  }, 500)
}
