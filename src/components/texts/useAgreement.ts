import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import { agreementApi, type Agreement } from '@/common/api/agreements'
import { useApi } from '@/common/api/endpoint'
import { liveAccountsApi } from '@/common/api/liveAccounts'
import { resultOf, type ApiResponse, type Failure } from '@/common/reply'

export type ShownAgreement = ReturnType<typeof useAgreement>

/** The mall's agreements have numbers. Live rooms have `usragr` for anchors and `rechar` for recharges. */
type AgreementId = number | 'usragr' | 'rechar'

/**
 * Loads a legal text by its id. The previous text stays until the next one has loaded.
 *
 *   const agreement = useAgreement()
 *   void agreement.load(3)
 *   <agreement-text :agreement="agreement" />
 */
export function useAgreement() {
  const api = useApi(agreementApi)
  const liveApi = useApi(liveAccountsApi)
  let requestedId: AgreementId = 0

  async function request(id: AgreementId): ApiResponse<Partial<Agreement> | null> {
    if (typeof id === 'number') return api.getAgreement({ agrId: id })
    const reply = await liveApi.getAgreement({ appType: 1, status: 1, code: id })
    return reply?.success ? { ...reply, data: { content: reply.data?.context } } : reply
  }

  const agreement = shallowReactive({
    /** Id of the text that is shown. */
    id: undefined as AgreementId | undefined,
    title: '',
    /** HTML. */
    content: '',
    failed: undefined as Failure | undefined,
    /** Resolves to whether the text has loaded. */
    async load(id = requestedId) {
      requestedId = id
      agreement.failed = undefined
      const { reply, failure } = await resultOf(request(id))
      if (id !== requestedId) return false
      if (!reply?.data?.content) {
        agreement.failed = failure ?? { reason: 'missing', message: '协议加载失败啦...' }
        void toast(failure?.message || '网络不良')
        return false
      }
      agreement.id = id
      agreement.title = reply.data.title ?? ''
      agreement.content = reply.data.content
      return true
    },
  })
  return agreement
}
