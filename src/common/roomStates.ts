/** The states of a live room, as the portal sends them. */
export const roomStates = {
  /** Announced, not started yet. */
  announced: 0,
  live: 1,
  /** The anchor's connection is lost. */
  disconnected: 2,
  /** Paused by the anchor, or the stream broke off. */
  interrupted: 3,
  ended: 4,
  /** The announcement was cancelled. */
  cancelled: 5,
  /** Closed by the portal's staff. */
  banned: 6,
} as const
export type LiveRoomStatus = (typeof roomStates)[keyof typeof roomStates]

/** The state of a room. When the server leaves it out, only an end time or a replay says that the broadcast is over. */
export const stateOf = ({
  status,
  endTime,
  playbackStatus,
}: {
  status?: LiveRoomStatus
  endTime?: string
  playbackStatus?: boolean
}) => status ?? (endTime || playbackStatus ? roomStates.ended : roomStates.live)

const { announced, live, disconnected, interrupted, banned } = roomStates

/** An anchor has at most one room in one of these states. */
export const currentStates: LiveRoomStatus[] = [announced, live, disconnected, interrupted]

/** Started and not over, even if no picture arrives at the moment. */
export const isRunning = (status?: LiveRoomStatus) => status !== announced && isCurrent(status)
/** Announced or running. */
export const isCurrent = (status?: LiveRoomStatus) => status !== undefined && currentStates.includes(status)

const refusals: Partial<Record<LiveRoomStatus, string>> = {
  [announced]: '直播预告',
  [disconnected]: '主播断线了',
  [interrupted]: '直播中断',
  [banned]: '禁流中',
}

/** Why a room in this state takes no gifts or reports; nothing where it does. */
export const refusalIn = (status: LiveRoomStatus | undefined, action: '打赏' | '举报') => {
  const reason = status !== undefined && refusals[status]
  return reason ? `${reason},无法${action}` : undefined
}
