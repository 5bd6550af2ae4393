/** In px. Swipes that start this close to the left edge are the gesture for going back. */
const edge = 24

/**
 * Detects horizontal swipes and calls `move` with 1 for the next view or -1 for the previous one:
 *
 *   const swipe = useSideSwipe((step) => …)
 *   <div @touchstart.passive="swipe.begin" @touchend="swipe.end">
 */
export function useSideSwipe(move: (step: 1 | -1) => void) {
  let began: Touch | undefined
  return {
    begin({ touches: [touch] }: TouchEvent) {
      began = touch && touch.clientX > edge ? touch : undefined
    },
    end({ changedTouches: [ended] }: TouchEvent) {
      if (!began || !ended) return
      const across = ended.clientX - began.clientX
      const down = ended.clientY - began.clientY
      if (Math.abs(across) > 60 && Math.abs(across) > 2 * Math.abs(down)) move(across < 0 ? 1 : -1)
    },
  }
}
