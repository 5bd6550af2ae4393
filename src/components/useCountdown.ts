import { computed, onScopeDispose, reactive, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { onHide, onShow } from '@/kit'
import { serverNow } from '@/common/serverClock'
import { usePolling } from './usePolling'

/** One clock for all countdowns of the app. It runs only while a countdown is visible. */
const now = shallowRef(0)
let watchers = 0
let ticking: ReturnType<typeof setInterval> | undefined

/** A small correction of the servers' clock pauses visible countdowns instead of setting them back. */
const smallCorrection = 2_000

function tick() {
  const time = serverNow()
  const isSetBack = time < now.value && now.value - time < smallCorrection
  if (!watchers || !isSetBack) now.value = time
}

function startClock() {
  tick()
  if (watchers++ === 0) ticking = setInterval(tick, 1000)
  return () => {
    if (--watchers === 0) clearInterval(ticking)
  }
}

const twoDigits = (number: number) => String(Math.floor(number)).padStart(2, '0')

/**
 * Counts down to `end`, a time in ms since 1970 by the servers' clock. Without an `end`, all parts are 0. The parts are
 * strings of two digits. `hours` is below 24, for use beside `days`; the hours in `text` are not capped.
 *
 * `onEnd` reloads the record, which the server may change a little later: it is called again, after growing pauses,
 * until `end` has changed. Set `spread` if the end is the same for all users, so that their requests are spread over
 * some seconds. The countdown pauses while the page is hidden, and continues when the page shows again.
 *
 *   const left = useCountdown(() => order.deadline, order.refresh)
 *   {{ left.text }}  or  {{ left.days }}天{{ left.hours }}时{{ left.minutes }}分
 */
export function useCountdown(
  end: MaybeRefOrGetter<number | undefined>,
  onEnd?: () => unknown,
  options?: { spread: boolean },
) {
  let stopClock: (() => void) | undefined
  const pause = () => {
    stopClock?.()
    stopClock = undefined
  }
  onShow(() => void (stopClock ??= startClock()))
  onHide(pause)
  onScopeDispose(pause)

  tick()
  const endTime = computed(() => toValue(end))
  // Updates the clock with every new end. Otherwise a countdown that starts between two ticks would show a second too
  // many.
  watch(endTime, tick, { flush: 'sync' })
  const total = computed(() => Math.max(0, Math.ceil(((endTime.value ?? 0) - now.value) / 1000)))

  if (onEnd) usePolling(() => !total.value && endTime.value, onEnd, options)

  return reactive({
    /** Whole seconds. */
    total,
    days: computed(() => twoDigits(total.value / 86400)),
    hours: computed(() => twoDigits((total.value / 3600) % 24)),
    minutes: computed(() => twoDigits((total.value / 60) % 60)),
    seconds: computed(() => twoDigits(total.value % 60)),
    /** "26:00:09" */
    text: computed(() =>
      [total.value / 3600, (total.value / 60) % 60, total.value % 60].map(twoDigits).join(':'),
    ),
  })
}
