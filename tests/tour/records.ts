import { supplyKind } from '../../backend/records/catalogue/goods'
import { shopAddress } from '../../backend/records/catalogue/shops'
import { isQuickSale, isUnpaid, priceOf, type Order, type OrderState } from '../../backend/records/order'
import type { World } from '../../backend/records/world'
import type { Visitor } from './row'

/** Records for the rows of the tour. */

/** Returns the newest order in this state that a user has placed or received as a shop, with the shop's part of it. */
export function orderOf(
  { orders, shops, users }: World,
  name: Visitor,
  state: OrderState,
  isWanted: (order: Order) => boolean = () => true,
) {
  const person = users.all.find((user) => user.name === name)
  const found = orders.all
    .flatMap((order) => order.shops.map((shop) => ({ order, shop })))
    .filter(({ order, shop }) =>
      [order.buyer.userId, shops.byId(shop.shopId)?.ownerId].includes(person?.userId),
    )
    .find(({ order, shop }) => shop.state === state && isWanted(order))
  if (!found) throw new Error(`${name} has no order in the state ${state}`)
  return found
}

/** An order of a franchise store, as the order list passes it on. */
export function storeOrder(world: World, state: OrderState) {
  const { shop } = orderOf(world, 'franchise', state, ({ isPurchase }) => !isPurchase)
  return { type: '1', id: shop.id, isSharedGoods: shop.kind, currTabInd: 0 }
}

/** A quick sale whose buyer collects the goods at the franchise store. */
export function quickMarketOrder({ orders }: World) {
  const sale = orders.all.find((order) => isQuickSale(order) && order.pickUp && order.shops[0]!.state === 4)
  return { id: sale!.shops[0]!.id, currTabInd: 0 }
}

/** Goods bought by a franchise store, as its list passes them on. */
export function boughtGoods({ goods, shops }: World) {
  const { id, name, pictures, productType, delivery, skus, suppliedBy } = goods.all.find(
    (each) => each.suppliedBy,
  )!
  const supplier = shops.byId(suppliedBy!.shopId)
  return {
    id,
    name,
    image_url: pictures[0],
    productType,
    soldOut: 1,
    deliveryType: delivery,
    factoryId: supplier?.id,
    factoryName: supplier?.name,
    factoryProvinceName: supplier?.province,
    factoryCityName: supplier?.city,
    factoryAreaName: supplier?.county,
    repository: skus.map((sku) => ({
      id: sku.id,
      product_detail_group_name: sku.name,
      count: sku.stock,
      price: '68.00',
      can_buy: 1,
    })),
    merchantType: 'franchisee',
  }
}

/** Goods selected for an order. */
export function chosenGoods({ goods, shops }: World) {
  const { id, name, shopId, delivery, skus } = goods.all[0]!
  const { id: goodsid, name: g, picture: img, stock } = skus[0]!
  const line = { goodsid, id, img, tit: name, g, price: '29.90', skuNum: 2, count: stock, is_one: 2 }
  const shop = {
    shop_id: shopId,
    name: shops.byId(shopId)?.name,
    address: '',
    arr: [{ ...line, delivery_type: delivery }],
  }
  return { type: 1, productType: 0, skuData: [shop] }
}

/** Order data of goods that their maker sells directly. */
export function directOrder({ goods, shops }: World) {
  const { id, name, shopId, pictures, skus, minimum } = goods.named('当季新米')!
  const shop = shops.byId(shopId)!
  const [sku] = skus
  const line = { goodsid: sku!.id, id, img: pictures[0], tit: name, g: sku!.name, skuNum: minimum }
  return {
    type: 1,
    productType: 3,
    channel: 1,
    buyMinQuantity: minimum,
    skuData: [
      {
        shop_id: shopId,
        name: shop.name,
        address: shopAddress(shop),
        arr: [{ ...line, price: '69.90', count: sku!.stock, is_one: 1, delivery_type: '' }],
      },
    ],
  }
}

/** An order with a request for after-sales service. */
export function refundWish(world: World) {
  const { order, shop } = orderOf(world, 'shopper', 5)
  const { serialNumber, id: orderId, shopId } = shop
  const ymOrderDetailList = shop.lines.map((line) => ({
    orderDetailId: line.id,
    productImage: line.sku.picture,
    productName: line.goods.name,
    groupName: line.sku.name,
    price: '29.90',
    quantity: line.count,
    childOrderNumber: line.number,
  }))
  return {
    refundType: 1,
    serialNumber,
    orderStatus: shop.state,
    wlStatus: order.pickUp ? '1' : '0',
    isPubGoods: 0,
    ymOrderShopLists: [{ shopId, shopName: '店铺', serialNumber, orderId, ymOrderDetailList }],
  }
}

/** A franchise store's purchase from the supplier in this state. */
export function purchaseOf(world: World, state: OrderState) {
  const { id, serialNumber } = orderOf(world, 'supplier', state).shop
  return { id, serialNumber, currTabInd: 0 }
}

/** The same goods as in the list of their supplier. */
export function suppliedGoods(world: World) {
  const { id, name, image_url, deliveryType, repository } = purchaseOffer(world)
  const specifications = repository.map((each) => ({ ...each, price: '99.00', can_buy: 1 }))
  const prices = { price: '99.00', costPrice: '69.30' }
  return {
    id,
    name,
    image_url,
    deliveryType,
    ...prices,
    productType: 0,
    soldOut: 1,
    repository: specifications,
  }
}

/** Goods that a supplier offers to franchise stores. */
export function purchaseOffer({ goods, shops }: World) {
  const { id, name, shopId, delivery, skus, pictures } = goods.all.find(
    (each) => supplyKind(each) === 'green',
  )!
  const shop = shops.byId(shopId)
  return {
    goods_id: id,
    id,
    name,
    image_url: pictures[0],
    deliveryType: delivery,
    shop_id: shopId,
    shop_name: shop?.name,
    shop_address: shopAddress(shop),
    repository: skus.map((sku) => ({
      id: sku.id,
      product_detail_group_name: sku.name,
      cost_price: (sku.cost / 100).toFixed(2),
      count: sku.stock,
      product_image_url: sku.picture,
    })),
  }
}

/** A video that presents goods. */
export function goodsVideo({ goods }: World) {
  const { id, name, video, pictures, skus } = goods.all.find((each) => each.video)!
  return {
    aiVideoUrl: video,
    videoImg: pictures[0],
    productId: id,
    productName: name,
    productPrice: '29.90',
    productCount: skus[0]!.stock,
    videoType: 'goods',
  }
}

/** A salesperson's quick sale that the store has not paid for yet. */
export function toBuyIn({ quickSales, shops }: World) {
  const { order, made, line } = quickSales.purchases.find((each) => isUnpaid(each.order))!
  return {
    salePersonConfirmOrderData: {
      orderNumber: order.number,
      supplierName: shops.byId(made.shopId)?.name,
      isSatisfyMinimum: 1,
      distributionMode: 0,
      addresseeName: made.address.consigneeName,
      addresseePhone: made.address.consigneePhone,
      productImageUrl: line.sku.picture,
      productName: line.goods.name,
      repositoryName: line.sku.name,
      productPrice: line.price / 100,
      productQuantity: line.count,
      totalAmount: priceOf(line) / 100,
      actualAmount: priceOf(line) / 100,
      freight: 0,
      remark: '',
    },
  }
}
