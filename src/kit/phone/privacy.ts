import { shallowRef } from 'vue'
import { openLazyLayer } from '../loadCode'
import { clearPages, openPage, stack } from '../pages/stack'
import { readStored, store } from '../storage'

const answers = shallowRef(0)

/** Without consent to the privacy policy, the app treats everyone as a guest. Reactive. */
export const hasPrivacyConsent = () => answers.value >= 0 && readStored('privacy_agreed') === true

function setPrivacyConsent(agreed: boolean) {
  store('privacy_agreed', agreed)
  answers.value++
}

const agreements = '/pages_document/serviceAgreement'

/** At the first start there is no page below the agreement: going back returns to the consent prompt. */
async function readAgreement(type: string) {
  const isFirst = !stack.length
  const page = await openPage(`${agreements}?type=${type}`)
  if (!page) return
  const closed = new Promise<void>((done) => page.listeners.unload.add(done))
  if (isFirst) {
    page.bar.back = clearPages
    page.listeners.backPress.add(() => {
      clearPages()
      return true
    })
  }
  await closed
}

/**
 * Asks for consent to the privacy policy, and once more after a refusal. With `visitor`, the user may also continue as
 * a guest. The answer is stored.
 */
export async function askPrivacyConsent({ visitor = false } = {}) {
  let refused = false
  for (;;) {
    const answer = await openLazyLayer(
      undefined,
      () => import('./PrivacyPrompt.vue'),
      { visitor, refused },
      'refused',
      { mustAnswer: true },
    )
    if (answer === 'refused' && !refused) refused = true
    else if (typeof answer === 'string') {
      setPrivacyConsent(answer === 'agreed')
      return answer
    } else {
      // The prompt is closed while the user reads an agreement.
      await readAgreement(answer.read)
    }
  }
}
