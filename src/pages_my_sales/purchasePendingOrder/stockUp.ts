import type {
  CombinedPurchase,
  PendingPurchase,
  SinglePurchase,
  StockUpRequest,
} from '@/common/api/quickSales'
import { placeOfAddressee } from '@/common/orders/replies/quickSales'

/** The recipient of purchased goods. `role` is 1 for the buyer, 2 for the salesperson, 3 for the store. */
export interface Receiver {
  role: 1 | 2 | 3
  name: string
  phone: string
  address: string
}

type Figures = SinglePurchase | CombinedPurchase

export const isSingle = (figures: Figures): figures is SinglePurchase => figures.purchaseMode === 1
export const piecesOf = (figures: Figures) => (isSingle(figures) ? figures.productQuantity : figures.quantity)

export const buyerOf = (figures: SinglePurchase): Receiver => ({
  role: 1,
  name: figures.addresseeName,
  phone: figures.addresseePhone,
  address: placeOfAddressee(figures, ''),
})

export const stockUpRequest = (
  purchase: PendingPurchase,
  figures: Figures,
  quantity: number,
  { role, name, phone, address }: Receiver,
): StockUpRequest => ({
  addressId: (isSingle(figures) && figures.addressId) || '',
  addresseeDetailedAddress: address,
  addresseeName: name,
  addresseePhone: phone,
  addresseeRole: role,
  distributionMode: 0,
  initiator: 1,
  minimumOrderQuantity: (isSingle(figures) ? figures : purchase).minimumOrderQuantity,
  orderSource: 1,
  paymentChannel: 0,
  products: [{ quantity, repositoryId: figures.repositoryId }],
  purchaseMode: figures.purchaseMode,
  quickSaleOrderNumber: figures.orderNumber,
})
