import { KeepAwake } from '@capacitor-community/keep-awake'
import { defineComponent, h } from 'vue'
import { expect, it, vi } from 'vitest'
import { keepScreenOn, onNetworkChange, emitPageEvent, topPage, useSound, willChoose } from '@/kit'
import { useRecorder, type Recording } from '@/kit/phone/recorder'
import { openApp } from './openApp'

const page = '/pages_other/noNetwork'
const mine = vi.hoisted(() => ({}) as { recorder: ReturnType<typeof useRecorder>; sounds: Sound[] })
type Sound = ReturnType<typeof useSound>
const done = vi.fn<(recording: Recording) => void>()
const changed = vi.fn()

vi.mock('@capacitor-community/keep-awake', () => ({
  KeepAwake: { keepAwake: vi.fn(async () => {}), allowSleep: vi.fn(async () => {}) },
}))
vi.mock('@/pages_other/noNetwork.vue', () => ({
  default: defineComponent({
    setup() {
      mine.recorder = useRecorder(done, { most: 3 })
      mine.sounds = [useSound(), useSound()]
      keepScreenOn()
      onNetworkChange(changed)
      return () => h('p', '录音')
    },
  }),
}))

/** A data URL, so that nothing is fetched. */
const soundOf = (name: number) => `data:audio/wav;base64,${name}`

const stored = { playedPhone: { permissions: {} } }

it('records up to the maximum duration, and only with permission', async () => {
  done.mockClear()
  const { pass, services, at, settle } = await openApp(page, { stored })
  const { recorder } = mine
  willChoose('拒绝', '允许')
  expect(await recorder.start()).toBe(false)
  expect(await recorder.start()).toBe(true)
  await pass(1500)
  await recorder.stop()
  const [{ path, seconds }] = done.mock.lastCall!
  expect(seconds).toBeCloseTo(1.5, 0)
  const { size, type } = await (await fetch(path)).blob()
  expect([type, size > 8000]).toEqual(['audio/wav', true])

  await recorder.start()
  await pass(5000)
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(2))
  expect(done.mock.lastCall![0].seconds).toBe(3)

  // Stopped before the recording has started, and left while it runs.
  const starting = recorder.start()
  await recorder.stop()
  await starting
  expect(done.mock.lastCall![0]).toEqual({ path: '', seconds: 0 })
  await recorder.start()
  services.$common.routerJump('/pages_login/agree')
  await at('/pages_login/agree')
  await vi.waitFor(() => expect(recorder.state).toBe('off'))
  expect(done).toHaveBeenCalledTimes(3)
  await settle()
})

it('plays one sound at a time, until its page is left', async () => {
  const { services, at, settle } = await openApp(page)
  const [first, second] = mine.sounds as [Sound, Sound]
  await first.play(soundOf(1))
  first.pause()
  expect(first).toMatchObject({ source: soundOf(1), paused: true })
  await second.play(soundOf(2))
  expect(first.source).toBe('')
  services.$common.routerJump('/pages_login/agree')
  await at('/pages_login/agree')
  await vi.waitFor(() => expect(second.source).toBe(''))
  await settle()
})

it('keeps the screen on while the page shows, and stops listening to the network when it closes', async () => {
  const { keepAwake, allowSleep } = vi.mocked(KeepAwake)
  keepAwake.mockClear()
  allowSleep.mockClear()
  changed.mockClear()
  const { services, at, back, pass } = await openApp('/pages_login/agree')
  services.$common.routerJump(page)
  await at(page)
  await vi.waitFor(() => expect(keepAwake).toHaveBeenCalledTimes(1))
  emitPageEvent(topPage()!, 'hide')
  await vi.waitFor(() => expect(allowSleep).toHaveBeenCalledTimes(1))
  emitPageEvent(topPage()!, 'show')
  await vi.waitFor(() => expect(keepAwake).toHaveBeenCalledTimes(2))
  dispatchEvent(new Event('online'))
  expect(changed).toHaveBeenCalledTimes(1)

  await back()
  await at('/pages_login/agree')
  await pass(1000)
  await vi.waitFor(() => expect(allowSleep).toHaveBeenCalledTimes(2))
  for (const change of ['online', 'offline']) dispatchEvent(new Event(change))
  expect(changed).toHaveBeenCalledTimes(1)
})
