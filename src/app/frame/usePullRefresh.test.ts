import { createEvent, fireEvent } from '@testing-library/vue'
import { expect, it } from 'vitest'
import { openApp } from '../../../tests/openApp'

it.each([
  ['handles a downward pull itself', { x: 204, y: 140 }, true],
  ['leaves a sideways drag to the element under the finger', { x: 160, y: 106 }, false],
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
