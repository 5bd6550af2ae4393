import { fireEvent } from '@testing-library/vue'

/** Swipes to the next clip of a page. Elements have no size in this process, so the list is given one. */
export async function swipe(page: HTMLElement) {
  const feed = page.querySelector('.video-feed')!
  Object.defineProperty(feed, 'clientHeight', { value: 800, configurable: true })
  feed.scrollTop += 800
  await fireEvent.scroll(feed)
}
