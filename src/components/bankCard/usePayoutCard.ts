import type { PayoutCard } from '@/common/api/bankCards'
import type { ApiResponse } from '@/common/reply'
import { useRecord } from '../useRecord'

/** The card that receives the user's earnings. A record without a card number means that none is bound. */
export const usePayoutCard = (request: () => ApiResponse<PayoutCard | null>) =>
  useRecord(
    async () => {
      const reply = await request()
      return reply?.success && !reply.data?.bankCardNo ? { ...reply, data: null } : reply
    },
    { emptyText: '您还没有绑定银行卡' },
  )
