import { shallowRef } from 'vue'
import { showLayer } from '../layers'
import { openPage } from '../pages/stack'
import { readStored, store } from '../storage'

const answers = shallowRef(0)

/** Without consent to the privacy policy the app runs for guests. What is drawn by it follows the answer. */
export const hasPrivacyConsent = () => answers.value >= 0 && readStored('privacy_agreed') === true

export function setPrivacyConsent(agreed: boolean) {
  store('privacy_agreed', agreed)
  answers.value++
}

const agreements = '/pages_document/serviceAgreement'

/**
 * Asks for consent to the privacy policy, and once more after a refusal. With `visitor`, a person may also go on as
 * a guest. The answer is kept.
 */
export async function askPrivacyConsent({ visitor = false } = {}) {
  let refused = false
  for (;;) {
    const answer = await showLayer(() => import('./PrivacyPrompt.vue'), { visitor, refused })
    if (answer === 'refused' && !refused) refused = true
    else if (typeof answer === 'string') {
      setPrivacyConsent(answer === 'agreed')
      return answer
    } else {
      // The prompt stands aside while an agreement is read.
      const page = await openPage(`${agreements}?type=${answer.read}`)
      await new Promise<void>((done) => (page ? page.listeners.unload.add(done) : done()))
    }
  }
}
