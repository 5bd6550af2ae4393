import type { CodeTable } from '../orders/states'

/** Texts for the state of a shop's goods. */
export const goodsShelfStatus: CodeTable = {
  0: '下架中',
  1: '上架中',
  2: '审核中',
  3: '未通过',
}
