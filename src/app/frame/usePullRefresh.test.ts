import { createEvent, fireEvent } from '@testing-library/vue'
import { expect, it } from 'vitest'
import { openApp } from '../../../tests/openApp'

it.each([
  ['holds the page that is pulled down', { x: 204, y: 140 }, true],
  ['leaves a strip on the page to the finger that moves it', { x: 160, y: 106 }, false],
])('%s', async (_, to, held) => {
  const { page, see } = await openApp('/pages/home')
  await see('赤霞干红葡萄酒')
  const scroller = page().querySelector('.scroller')!
  const at = (x: number, y: number) => ({ touches: [{ clientX: x, clientY: y }] })
  await fireEvent.touchStart(scroller, at(200, 100))
  const move = createEvent.touchMove(scroller, at(to.x, to.y))
  await fireEvent(scroller, move)
  expect(move.defaultPrevented).toBe(held)
})
