/** For what can wait until the screen has answered a tap. */
export const afterPaint = (run: () => void) => void requestAnimationFrame(() => setTimeout(run))
