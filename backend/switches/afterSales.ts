/*
 * Adds switches that move after-sales cases on, and a note listing the cases with their states as
 * text.
 */
import { agree, payBack, refuse, type AfterSale } from '../records/afterSales'
import type { World } from '../records/world'
import { addNote, addSwitches } from './page'

/** Decisions of shops and the mall about after-sales cases: about the given case, or all open ones. */
const move = (label: string, apply: (sale: AfterSale) => boolean) => ({
  label,
  ask: '售后单号，不填为全部',
  run({ afterSales }: World, number: string) {
    // `apply` changes the case while filtering, so the number must be tested first: other cases
    // stay untouched. Its result decides whether a case counts as moved.
    const moved = afterSales.all.filter((sale) => (!number || sale.number === number) && apply(sale))
    return `${label}：${moved.length}个售后单`
  },
})

addSwitches('售后', [
  move('同意售后', (sale) => agree(sale)),
  move('拒绝售后', (sale) => refuse(sale)),
  move('售后退款到账', (sale) => payBack(sale)),
])

/**
 * The `Record` type demands a text for each state, so a new state fails to compile until it has
 * one.
 */
const states: Record<AfterSale['state'], string> = {
  0: '待审核',
  1: '已拒绝',
  3: '平台介入',
  4: '待退货',
  5: '已退货',
  6: '待退款',
  7: '退货被拒绝',
  8: '平台介入',
  9: '同意退款',
  10: '已取消',
  11: '已关闭',
  12: '已退款',
}

addNote(({ afterSales }) => ({
  title: '售后单',
  rows: afterSales.all.map(({ number, shop, state }) => [number, shop.serialNumber, states[state]]),
}))
