/**
 * Whether an element that scrolls within a page is near its end. For the end of the page itself, use `onReachBottom`.
 *
 *   <ul @scroll.passive="isNearEnd($event) && list.next()">
 */
export function isNearEnd({ target }: Event) {
  const { scrollTop, clientHeight, scrollHeight } = target as HTMLElement
  return scrollTop + clientHeight > scrollHeight - 100
}
