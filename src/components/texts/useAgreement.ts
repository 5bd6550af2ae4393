import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import { agreementApi } from '@/common/api/agreements'
import { useApi } from '@/common/api/endpoint'
import { heard, type Failure } from '@/common/reply'

export type ShownAgreement = ReturnType<typeof useAgreement>

/**
 * A legal text of the mall, by its id. The former one stays until the next has come.
 *
 *   const agreement = useAgreement()
 *   void agreement.load(3)
 *   <agreement-text :agreement="agreement" />
 */
export function useAgreement() {
  const api = useApi(agreementApi)
  let wanted = 0

  const agreement = shallowReactive({
    title: '',
    /** HTML. */
    content: '',
    failed: undefined as Failure | undefined,
    /** Answers whether the text has come. */
    async load(agrId = wanted) {
      wanted = agrId
      agreement.failed = undefined
      const { reply, failure } = await heard(api.getAgreement({ agrId }))
      if (agrId !== wanted) return false
      if (!reply?.data?.content) {
        agreement.failed = failure ?? { why: 'refused', words: '' }
        void toast(failure?.words || '网络不良')
        return false
      }
      agreement.title = reply.data.title
      agreement.content = reply.data.content
      return true
    },
  })
  return agreement
}
