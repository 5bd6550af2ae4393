import { onLoad, usePageState } from '@/kit'
import { goodsAddress, goodsImage, goodsName, type GoodsCardItem } from '@/common/goods/goodsCard'
import type { PagedList } from '../usePagedList'

/** What is offered while a person still types: a tap opens it. */
export interface Suggestion {
  name: string
  picture: string | null | undefined
  to: string
}

interface Options<Row> {
  /** In place of its kind, where one chooses what to search: "按商品". */
  label?: string
  /** `words` gives what is searched for. */
  list: (words: () => string) => PagedList<Row>
  suggest?: (words: string) => Promise<Suggestion[]>
  /** What its first rows will look like. */
  waiting?: 'rows' | 'tiles'
}

/** One of the things that a `<search-page>` finds. */
export type Search<Row = unknown> = Pick<Options<Row>, 'label' | 'suggest' | 'waiting'> & {
  /** What is searched: "商品". */
  readonly kind: string
  /** What has been searched for last; nothing before the first search. */
  readonly words: string | undefined
  readonly list: PagedList<Row>
  find: (words: string) => Promise<void>
}

/** What has been found is found again after a reload of the app. */
export function useSearch<Row>(kind: string, { list: listOf, ...options }: Options<Row>): Search<Row> {
  const words = usePageState<string>(`words.${kind}`)
  const list = listOf(() => words.value ?? '')
  onLoad(() => {
    if (words.value !== undefined) void list.reload()
  })
  return {
    ...options,
    kind,
    get words() {
      return words.value
    },
    list,
    async find(wanted) {
      // A second quick tap asks for nothing new.
      if (list.loading && words.value === wanted) return
      words.value = wanted
      await list.restart()
    },
  }
}

export const suggestedGoods = (found: { list: GoodsCardItem[] } | undefined, where?: { ofShop: boolean }) =>
  (found?.list ?? []).map((goods): Suggestion => ({
    name: goodsName(goods),
    picture: goodsImage(goods),
    to: goodsAddress(goods, where),
  }))
