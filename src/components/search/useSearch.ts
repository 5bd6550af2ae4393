import { onLoad, usePageState } from '@/kit'
import { goodsAddress, goodsImage, goodsName, type GoodsCardItem } from '@/common/goods/goodsCard'
import type { PagedList } from '../usePagedList'

/** A suggestion shown while the user types. `to` is the path that a tap opens. */
export interface Suggestion {
  name: string
  picture: string | null | undefined
  to: string
}

interface Options<Row> {
  /** Label in the menu that selects the kind, such as "按商品". Default: the kind. */
  label?: string
  /** Creates the list of results. `words` returns the current search text. */
  list: (words: () => string) => PagedList<Row>
  suggest?: (words: string) => Promise<Suggestion[]>
  /** Placeholder shapes for the first rows. */
  waiting?: 'rows' | 'tiles'
  /** Lists everything until the user searches. */
  startsWithAll?: boolean
  /** Text when nothing was found. */
  empty?: string
  /** Text below the last result. */
  end?: string
}

/** A search for one kind of item on a `<search-page>`. */
export type Search<Row = unknown> = Omit<Options<Row>, 'list' | 'startsWithAll'> & {
  /** The kind of item, such as "商品". */
  readonly kind: string
  /** The latest search text; undefined before the first search. */
  readonly words: string | undefined
  readonly list: PagedList<Row>
  find: (words: string) => Promise<void>
}

/** Creates a search for one kind of item. After a reload of the app, the latest search runs again. */
export function useSearch<Row>(
  kind: string,
  { list: listOf, startsWithAll, ...options }: Options<Row>,
): Search<Row> {
  const words = usePageState<string | undefined>(`words.${kind}`, startsWithAll ? '' : undefined)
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
      // Ignores a quick second tap.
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
