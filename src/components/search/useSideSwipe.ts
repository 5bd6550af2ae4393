/** A finger begins to lead back here, from the screen's edge, in px. */
const edge = 24

/**
 * A finger that moves sideways leads from one of several views to the next (1) or back (-1):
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
