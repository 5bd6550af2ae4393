import { shallowRef } from 'vue'
import type { PushMessage } from './push'

/** A notification of the phone, played. The app goes on below it, and the next one takes its place. */
export const banner = shallowRef<PushMessage & { id: number; answer: (opened: boolean) => void }>()
let lastId = 0

/** Answers whether the person has tapped it. */
export const showBanner = (message: PushMessage) =>
  new Promise<boolean>((done) => {
    banner.value?.answer(false)
    const answer = (opened: boolean) => {
      banner.value = undefined
      done(opened)
    }
    banner.value = { ...message, id: ++lastId, answer }
  })
