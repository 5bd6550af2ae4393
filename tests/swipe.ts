import { fireEvent } from '@testing-library/vue'

/** A finger moves on to the next clip of a page. In this process nothing has a size, so its list is given one. */
export async function swipe(page: HTMLElement) {
  const feed = page.querySelector('.video-feed')!
  Object.defineProperty(feed, 'clientHeight', { value: 800, configurable: true })
  feed.scrollTop += 800
  await fireEvent.scroll(feed)
}
