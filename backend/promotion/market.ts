/*
 * Answers the market's browsing requests: lists by category, search, company pages, the detail of
 * one goods, the offers for it and the trading hours. Handlers that need data take the market of
 * the request's world from marketOf, look up an enterprise or goods in it, and refuse or answer
 * with an empty list when the id is unknown. Two row builders give goods and enterprises the same
 * shape wherever they are listed, with prices turned into yuan text on the way out. Apart from the
 * view counter, which the goods detail raises, the handlers write nothing to the market
 * themselves.
 */
import type {
  Enterprise as EnterpriseRow,
  EnterpriseCategory,
  EnterpriseContacts,
  EnterpriseVideos,
  EnterpriseInfo,
  Listing as ListingRow,
  MarketGoods as GoodsRow,
  MarketGoodsDetail,
  TradeTimes,
} from '../../src/common/api/promotionMarket'
import { accepts, count, id, oneOf, unused } from '../accepts'
import { dayText } from '../dates'
import { yuan } from '../money'
import { picture } from '../pictures'
import { enterprises as stories } from '../records/enterprises'
import { form, ok, promotion, refuse, type Call } from '../servers'
import { own } from './calls'
import type { Enterprise, MarketGoods } from './enterprises'
import { marketOf } from './marketOf'

/** Enterprises and goods as the market shows them. */

const goodsRow = (goods: MarketGoods): GoodsRow => ({
  id: goods.id,
  shopId: goods.enterprise.id,
  name: goods.of.name,
  imageUrl: goods.of.pictures[0]!,
  videoUrl: goods.of.video ?? '',
  price: yuan(goods.price),
  packing: `${goods.of.skus[0]!.name}/${goods.unit}`,
  volume: goods.views,
  cornerMark: goods.views > 20_000 ? '热卖' : '无',
  isSale: goods.ended ? 2 : 1,
})

/**
 * Carries at most the first three goods as a preview. The labels travel as one comma-separated
 * string.
 */
const enterpriseRow = ({ id, shop, mark, labels, slogan, goods }: Enterprise): EnterpriseRow => ({
  id,
  shopName: shop.name,
  logoUrl: shop.logo,
  cornerMark: mark,
  label: labels.join(),
  slogan,
  product: goods.slice(0, 3).map(goodsRow),
})

promotion.post('/api/common/index', (c) => {
  const { enterprises } = marketOf(c.var.world)
  // The set keeps the order of first appearance, and a category's id is its place in that order
  // plus one. Enterprises in categories A, B, A give A the id 1 and B the id 2, so reordering the
  // enterprises can renumber the categories.
  const categories = [...new Set(enterprises.map(({ category }) => category))]
  return ok(
    c,
    categories.map((name, place): EnterpriseCategory => ({
      id: String(place + 1),
      name,
      shop: enterprises.filter(({ category }) => category === name).map(enterpriseRow),
    })),
  )
})

promotion.post('/api/common/search', (c) => {
  // A missing name becomes the empty text, which every name includes, so such a search returns the
  // whole list. Type 2, as number or text, searches goods by name; other values search enterprises
  // by shop name.
  const { name = '', type } = form(c)
  const { enterprises, goods } = marketOf(c.var.world)
  if (Number(type) === 2) return ok(c, goods.filter((each) => each.of.name.includes(name)).map(goodsRow))
  return ok(c, enterprises.filter(({ shop }) => shop.name.includes(name)).map(enterpriseRow))
})

/**
 * Ids are compared as text, so a number in the request matches too. The result is undefined for an
 * unknown id, and callers must refuse.
 */
const enterpriseNamed = (c: Call, id: unknown) =>
  marketOf(c.var.world).enterprises.find((each) => each.id === String(id))

promotion.post('/api/common/companyInfo', (c) => {
  const { id, type } = form(c)
  const { enterprises } = marketOf(c.var.world)
  // With type 1 the id is that of the shop behind the enterprise; otherwise it is the enterprise's
  // own id in the market.
  const enterprise = enterprises.find((each) => (Number(type) === 1 ? each.shop.id : each.id) === String(id))
  if (!enterprise) return refuse(c, '该企业暂未入驻')
  const { shop, labels, slogan, video, category } = enterprise
  // The video's play button covers that part of the picture.
  const words: [string, string] = video ? ['', ''] : [shop.name, slogan]
  // The stories are keyed by shop id, not enterprise id. Each default applies by itself, so a
  // story may supply only honors and still get the composed description.
  const { description = `${shop.companyName}，${slogan}。`, honors = [] } = stories[shop.id] ?? {}
  // Sent as JSON text inside the answer, so the client has to parse it a second time. The last
  // contact has no function, and its key is simply absent.
  const contacts: EnterpriseContacts = {
    contactInfos: [
      { contactName: shop.realName, contactFunction: '招商经理', contactPhone: shop.phone },
      {
        contactName: `${shop.realName.slice(0, 1)}女士`,
        contactFunction: '客服',
        contactPhone: '4000001688',
      },
      { contactName: '市场部', contactPhone: '4000001699' },
    ],
  }
  return ok(c, {
    id: enterprise.id,
    shopName: shop.name,
    logoUrl: shop.logo,
    label: labels.join(),
    promotionalVideo: video,
    promotionalPicture: picture.banner(...words, '1f33e', Number(shop.id), 750, 420),
    description: `${description}\n主营${category}，自有生产基地与分拣中心，每一批货都留有检测报告。订单在仓内统一备货，随时可以提货到家，也可以继续委托代储。公司坚持按需生产，不压货、不掺杂，欢迎各地伙伴实地考察。`,
    honor: [picture.banner('诚信企业', shop.province, '1f3c6', 0, 548, 352), ...honors].join(),
    cooperativePartner: ['1f69a', '1f3ea', '1f3e6'].map((sign) => picture.avatar(sign)).join(),
    enterpriseQualification: shop.documents.businessImageUrl,
    qualifications: shop.documents.productReportUrl,
    contactInfo: JSON.stringify(contacts),
    contactPhone: shop.phone,
    contactEmail: `hezuo@${shop.id}.example.com`,
    province: shop.province,
    city: shop.city,
    country: shop.county,
    otherAddress: shop.street,
    omryShopId: shop.id,
    customerService: `kefu${shop.id}`,
    accessId: `00000${shop.id}-5c1e-4a7b-9d02-6f3b8e21c7a4`,
  } satisfies EnterpriseInfo)
})

// Returns all goods of the enterprise, while the rows of the index and the search stop at three.
promotion.post('/api/common/companyGoods', (c) => {
  const enterprise = enterpriseNamed(c, form(c).id)
  return enterprise ? ok(c, { product: enterprise.goods.map(goodsRow) }) : refuse(c, '该企业暂未入驻')
})

const ofEnterprise = accepts<{ shopId: string }>({ shopId: id })

own('/api/znxs/companyData', ofEnterprise, (c) => {
  const enterprise = enterpriseNamed(c, form(c).shopId)
  if (!enterprise) return refuse(c, '该企业暂未入驻')
  const { shop, video, goods } = enterprise
  return ok<EnterpriseVideos>(c, {
    name: shop.name,
    logoUrl: shop.logo,
    videoUrl: video,
    productList: goods.map(goodsRow),
  })
})

own('/api/znxs/companyBuyLog', ofEnterprise, (c) => {
  const shopId = String(form(c).shopId)
  // The filter makes a new array, so sorting it leaves the order of the market's own purchases
  // alone. Unpaid purchases are left out, and the rest run from newest to oldest by the time of
  // purchase, not of payment.
  const sold = marketOf(c.var.world)
    .purchases.filter(({ listing, paidAt }) => listing.goods.enterprise.id === shopId && paidAt)
    .sort((a, b) => b.at - a.at)
  // The empty array drops purchases whose buyer or phone is missing. The set then keeps each phone
  // at its newest purchase: a, b, a becomes a, b.
  const buyers = new Set(sold.flatMap(({ buyer }) => buyer?.user.phone ?? []))
  return ok(
    c,
    [...buyers].map((accounts) => ({ accounts })),
  )
})

promotion.post('/api/common/companyAgreement', (c) =>
  ok(c, {
    content: `<p>甲方：**</p><p>乙方：智能市场推广员（以下简称“推广员”）</p>
<h3>一、合作内容</h3><p>推广员自愿申请成为甲方的智能市场推广员，通过本市场采购、代储和发布甲方商品。</p>
<h3>二、货款结算</h3><p>商品售出后，货款计入推广员的货款账户。申请转出时，平台代扣第三方技术服务费，为转出额的0.65%。</p>
<h3>三、商品代储</h3><p>推广员购买的商品由第三方仓储公司代为保管，推广员可随时整箱提货，提货到家的商品不支持退款。</p>
<h3>四、诚信经营</h3><p>推广员应如实介绍商品，不得夸大宣传，不得承诺收益。</p>
<h3>五、协议期限</h3><p>本协议自签署之日起生效，有效期一年。任何一方可提前三十日通知对方终止。</p>`,
  }),
)

own('/api/product/queryActivityProduct', (c, account) => {
  const market = marketOf(c.var.world)
  const goods = market.goods.find(({ id }) => id === String(form(c).productId))
  if (!goods) return refuse(c, '商品不存在')
  const { enterprise, of } = goods
  const { shop, labels } = enterprise
  // The view is counted before the volume is sent, so the answer includes the current one. With
  // 20,000 views stored it returns 20,001, and from then on goodsRow gives the goods its hot mark.
  // The city is left out where it has the same name as the province. The product list holds the
  // enterprise's other goods, compared by identity.
  return ok(c, {
    ...{
      id: goods.id,
      name: of.name,
      price: yuan(goods.price),
      imageUrl: of.pictures[0]!,
      volume: ++goods.views,
    },
    cycle_config: 7,
    grade: '一级',
    spec_text: `${goods.boxNum}${goods.unit}/箱`,
    place: shop.province + (shop.city === shop.province ? '' : shop.city),
    brand: shop.name,
    packing: `${of.skus[0]!.name}/${goods.unit}`,
    shopId: enterprise.id,
    shop_name: shop.name,
    logo_url: shop.logo,
    label: labels.join(),
    detail: of.detail,
    productList: enterprise.goods.filter((each) => each !== goods).map(goodsRow),
    max_day_num: market.allowanceOf(account, goods),
    is_sale: goods.ended ? 2 : 1,
    is_agreement: account.agreements.has(enterprise.id) ? 1 : 0,
    shopLimit: enterprise.soldOut ? 1 : 0,
  } satisfies MarketGoodsDetail)
})

const listingFields = unused({ delegateMode: oneOf(2), pageNum: oneOf(1), pageSize: count })
own('/api/order/queryEntrustList', listingFields, (c, account) => {
  const market = marketOf(c.var.world)
  const goods = market.goods.find(({ id }) => id === String(form(c).product_id))
  // Unknown goods give an empty list here instead of a refusal, unlike the goods detail.
  const offers = goods ? market.offersOf(goods, account) : []
  const list = offers.map((listing): ListingRow => ({
    id: listing.id,
    user_id: market.sellerOf(listing),
    product_id: listing.goods.id,
    product_name: listing.goods.of.name,
    image_url: listing.goods.of.pictures[0]!,
    entrust_price: yuan(listing.price),
    max_day_num: market.allowanceOf(account, listing.goods),
    total_entrust_amount: market.leftOf(listing, account),
  }))
  return ok(c, { list })
})

// Answers ok whether or not the market is open: the boolean is the data, and the message is filled
// only while it is closed.
promotion.post('/api/common/wexaproduct/queryIsBuyTime', (c) => {
  const isOpen = marketOf(c.var.world).isOpen()
  return ok(c, isOpen, isOpen ? '' : '当前不在交易时间内，请在交易时间购买')
})

promotion.post('/api/common/wexaproduct/queryTradeTime', (c) => {
  const { hours, closed } = marketOf(c.var.world)
  // Read once, so the system time and the dates of all periods agree even if midnight passes
  // meanwhile. The periods always carry today's date; whether trading is closed is told separately
  // by isweek.
  const now = Date.now()
  return ok(c, {
    system_time: now,
    data: hours.map(([from, to]) => ({
      start_time: `${dayText(now)} ${from}`,
      end_time: `${dayText(now)} ${to}`,
    })),
    isweek: closed,
  } satisfies TradeTimes)
})
