import { computed, reactive, ref, watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { flashSalesApi, type TimeFrame } from '@/common/api/flashSales'
import { formatDate, midnight, readDate } from '@/common/dates'
import { randomDelay } from '@/common/backoff'
import { serverNow } from '@/common/serverClock'
import { useCountdown } from '@/components/useCountdown'
import { usePagedList } from '@/components/usePagedList'

/** Slightly more than fit on the screen. */
const pageSize = 5

/** The current and upcoming time frames of a flash sale, one of them selected. */
export function useTimeFrames(activityId: () => string) {
  const api = useApi(flashSalesApi)
  const now = ref(serverNow())
  const list = usePagedList(
    async (page) => {
      const reply = await api.listActivityTimeFrame({ activityId: activityId(), ...page })
      // The first response since the app's start has corrected the clock.
      now.value = serverNow()
      if (!reply.success) return reply
      const { data } = reply
      // For a sale without time frames, the response is the sale itself.
      return { ...reply, data: data && 'startTime' in data ? { list: [data], pages: 1 } : data }
    },
    { by: 'pageNo', pageSize },
  )

  const frames = computed(() =>
    list.rows.map((frame) => timed(frame, now.value)).filter(({ end }) => end > now.value),
  )
  /** When a time frame has started or ended. */
  let changedAt = 0
  /** Delays requests that all phones would otherwise send at the moment of such a change. */
  async function spreadRequests() {
    if (Date.now() - changedAt < 1000) await randomDelay()
  }
  // Load later time frames to replace those that have ended.
  watch(
    () => frames.value.length < pageSize && !list.loading && !list.failed,
    async (hasRoom) => {
      if (!hasRoom) return
      await spreadRequests()
      void list.next()
    },
  )

  const selectedId = ref<string>()
  const selected = computed(() => frames.value.find(({ id }) => id === selectedId.value) ?? frames.value[0])

  const running = computed(() => frames.value.findLast(({ isRunning }) => isRunning))
  const left = useCountdown(() => running.value?.end)
  // Update the tabs when a time frame starts or ends.
  const moments = computed(() =>
    frames.value.flatMap(({ start, end }) => [start, end]).filter((at) => at > now.value),
  )
  useCountdown(
    () => (moments.value.length ? Math.min(...moments.value) : undefined),
    () => {
      changedAt = Date.now()
      now.value = serverNow()
    },
  )

  return reactive({
    list,
    frames,
    selected,
    left,
    select: (id: string) => (selectedId.value = id),
    spreadRequests,
  })
}

export type ShownFrame = ReturnType<typeof timed>

function timed(frame: TimeFrame, now: number) {
  const start = readDate(frame.startTime)?.getTime() ?? 0
  const end = readDate(frame.endTime)?.getTime() ?? 0
  const endOfToday = midnight(now, 1)
  const isWhole = frame.type === 0
  return {
    ...frame,
    start,
    end,
    /** Whether the sale has no time frames. */
    isWhole,
    isRunning: start <= now && now < end,
    isToday: (isWhole ? start : end) < endOfToday,
    timeStart: formatDate(start, 'hh:mm'),
  }
}
