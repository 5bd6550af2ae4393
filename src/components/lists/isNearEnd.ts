/**
 * Whether somebody who scrolls within a page is about to see the end: the page's own end is `onReachBottom`.
 *
 *   <ul @scroll.passive="isNearEnd($event) && list.next()">
 */
export function isNearEnd({ target }: Event) {
  const { scrollTop, clientHeight, scrollHeight } = target as HTMLElement
  return scrollTop + clientHeight > scrollHeight - 100
}
