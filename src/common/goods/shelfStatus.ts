import type { CodeTable } from '../orders/states'

/** Whether a shop's goods are on sale. */
export const goodsShelfStatus: CodeTable = {
  0: '下架中',
  1: '上架中',
  2: '审核中',
  3: '未通过',
}
