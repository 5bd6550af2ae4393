import { cleanup, render } from '@testing-library/vue'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, nextTick, ref } from 'vue'
import { pageKey, emitPageEvent, topPage } from '@/kit'
import { openApp } from '../../tests/openApp'
import { useCountdown } from './useCountdown'

afterEach(cleanup)

async function count(milliseconds: number, onEnd: () => unknown) {
  const { pass } = await openApp('/pages_login/agree')
  vi.setSystemTime(new Date(2026, 0, 1))
  const page = topPage()
  if (!page) throw new Error('no page')
  const end = ref(Date.now() + milliseconds)
  const view = render(
    defineComponent({
      setup: () => ({ left: useCountdown(end, onEnd) }),
      template: '{{ left.text }} {{ left.days }}天{{ left.hours }}时',
    }),
    { global: { provide: { [pageKey]: page } } },
  )
  return { pass, page, end, text: () => view.container.textContent }
}

it('counts down to the end', async () => {
  const { pass, text, end } = await count(93_601_000, () => {})
  expect(text()).toBe('26:00:01 01天02时')
  end.value = Date.now() + 2000
  await pass(1000)
  expect(text()).toContain('00:00:01')
  await pass(3000)
  expect(text()).toContain('00:00:00')

  await pass(500)
  end.value = Date.now() + 60_000
  await nextTick()
  expect(text()).toContain('00:01:00')
})

it('reports the end after growing pauses until it has changed', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0)
  const times: number[] = []
  const { pass, end, page } = await count(5000, () => times.push(Math.round((Date.now() - end.value) / 1000)))
  await pass(40_000)
  expect(times).toEqual([0, 1, 3, 7, 15, 31])
  emitPageEvent(page, 'hide')
  await pass(60_000)
  expect(times).toHaveLength(6)
  emitPageEvent(page, 'show')
  await pass(0)
  expect(times).toHaveLength(7)
  end.value = Date.now() + 300_000
  await pass(200_000)
  expect(times).toHaveLength(7)
})

it('pauses while the page is hidden, and reports an end that passed in the meantime', async () => {
  const onEnd = vi.fn()
  const { pass, page, text } = await count(5000, onEnd)
  emitPageEvent(page, 'hide')
  await pass(8000)
  expect(text()).toContain('00:00:05')
  expect(onEnd).not.toHaveBeenCalled()
  emitPageEvent(page, 'show')
  await pass(0)
  expect(text()).toContain('00:00:00')
  expect(onEnd).toHaveBeenCalledTimes(1)
})
