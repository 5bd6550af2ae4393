import { shallowRef } from 'vue'
import { openLazyLayer } from '../layers'
import { clearPages, openPage, stack } from '../pages/stack'
import { readStored, store } from '../storage'

const answers = shallowRef(0)

/** Without consent to the privacy policy the app runs for guests. What is drawn by it follows the answer. */
export const hasPrivacyConsent = () => answers.value >= 0 && readStored('privacy_agreed') === true

function setPrivacyConsent(agreed: boolean) {
  store('privacy_agreed', agreed)
  answers.value++
}

const agreements = '/pages_document/serviceAgreement'

/** At the first start no page stands below the agreement: it leads back to the question, and nowhere else. */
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
 * Asks for consent to the privacy policy, and once more after a refusal. With `visitor`, a person may also go on as
 * a guest. The answer is kept.
 */
export async function askPrivacyConsent({ visitor = false } = {}) {
  let refused = false
  for (;;) {
    const answer = await openLazyLayer(() => import('./PrivacyPrompt.vue'), { visitor, refused })
    if (answer === 'refused' && !refused) refused = true
    else if (typeof answer === 'string') {
      setPrivacyConsent(answer === 'agreed')
      return answer
    } else {
      // The prompt stands aside while an agreement is read.
      await readAgreement(answer.read)
    }
  }
}
