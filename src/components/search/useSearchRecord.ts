import { useApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import { currentUser } from '@/common/signIn/user'

const sources = { goods: 2, shops: 3 } as const

/** Returns a function that reports search terms to the mall. */
export function useSearchRecord() {
  const api = useApi(goodsApi)
  return (kind: keyof typeof sources, field: string) =>
    void api.addSearchRecord({
      field,
      source: sources[kind],
      userId: currentUser()?.userId ?? 0,
    })
}
