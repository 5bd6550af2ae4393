import type { AfterSaleProduct, AfterSaleSummary } from '../../api/afterSales'
import { readLine, readOrder, readShop, withDiscount } from './read'

/** The goods of an after-sales case. */
export const linesOfCase = (products: AfterSaleProduct[] | null | undefined) =>
  (products ?? []).map(({ orderDetailId, productImageUrl, productDetailGroupName, ...line }) =>
    readLine({
      ...line,
      detailId: orderDetailId,
      productImage: productImageUrl,
      groupName: productDetailGroupName,
    }),
  )

/** An after-sales case as an order. */
export const orderOfCase = ({ orderNo, orderProducts, totalAmount, totalVor, wexaVor }: AfterSaleSummary) =>
  withDiscount(
    readOrder({
      serialNumber: orderNo,
      status: '退款售后',
      totalAmount,
      totalVor,
      wexaVor,
      shops: [readShop({ serialNumber: orderNo, lines: linesOfCase(orderProducts) })],
    }),
  )
