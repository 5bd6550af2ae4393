import { cleanup, render } from '@testing-library/vue'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, nextTick, ref } from 'vue'
import { pageKey, emitPageEvent, topPage } from '@/kit'
import { openApp } from '../../tests/openApp'
import { useCountdown } from './useCountdown'

afterEach(cleanup)

async function count(milliseconds: number, onEnd: () => void) {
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

it('counts down and reports the end once', async () => {
  const onEnd = vi.fn()
  const { pass, text, end } = await count(93_601_000, onEnd)
  expect(text()).toBe('26:00:01 01天02时')
  end.value = Date.now() + 2000
  await pass(1000)
  expect(text()).toContain('00:00:01')
  await pass(3000)
  expect(text()).toContain('00:00:00')
  expect(onEnd).toHaveBeenCalledTimes(1)

  await pass(500)
  end.value = Date.now() + 60_000
  await nextTick()
  expect(text()).toContain('00:01:00')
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
