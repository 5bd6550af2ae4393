import type { ApiResponse, PagingByNo } from '@/common/reply'
import { usePagedList } from '../usePagedList'

/** A list of banks or branches, whose server expects the number of pages that it has last sent. */
export function useBankList<Row>(
  load: (page: PagingByNo & { totalPage: number }) => ApiResponse<{ rows: Row[]; totalPage: number } | null>,
) {
  let totalPage = 1
  return usePagedList<Row, 'pageNo'>(
    async (page) => {
      const reply = await load({ ...page, totalPage: page.pageNo === 1 ? 1 : totalPage })
      if (reply?.success) totalPage = reply.data?.totalPage ?? 1
      return reply
    },
    { by: 'pageNo' },
  )
}
