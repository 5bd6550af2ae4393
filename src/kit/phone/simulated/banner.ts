import { shallowRef } from 'vue'

export interface PushMessage {
  title: string
  text: string
}

/** The simulated notification on the screen. The app stays usable below it; a newer notification replaces it. */
export const banner = shallowRef<PushMessage & { id: number; answer: (opened: boolean) => void }>()
let lastId = 0

/** Resolves to whether the user tapped the notification. */
export const showBanner = (message: PushMessage) =>
  new Promise<boolean>((done) => {
    banner.value?.answer(false)
    const answer = (opened: boolean) => {
      banner.value = undefined
      done(opened)
    }
    banner.value = { ...message, id: ++lastId, answer }
  })
