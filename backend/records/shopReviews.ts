import type { CompanyDocuments, FranchiseApplication } from '../../src/common/api/franchise'
import { reviewStates, type ReviewState } from '../../src/common/reviews'
import type { createShops, Shop } from './catalogue/shops'

/** Documents that a shop has submitted, and the mall's decision. */
interface Review<Submission> {
  id: string
  shopId: string
  status: ReviewState
  reason: string
  submission: Submission
}

/** A shop has one document of each kind and can correct a refused one. */
function createReviews<Submission extends object>() {
  const all: Review<Submission>[] = []
  const of = (shopId: string) => all.find((review) => review.shopId === shopId)
  return {
    of,
    send(shopId: string, submission: Submission) {
      const previous = of(shopId)
      if (previous)
        Object.assign(previous, {
          status: reviewStates.inReview,
          reason: '',
          submission: { ...previous.submission, ...submission },
        })
      else
        all.push({
          id: String(all.length + 1),
          shopId,
          status: reviewStates.inReview,
          reason: '',
          submission,
        })
    },
    /** Decides on all open documents and returns them. */
    decide(status: ReviewState, reason = '') {
      const waiting = all.filter((review) => review.status === reviewStates.inReview)
      for (const review of waiting) Object.assign(review, { status, reason })
      return waiting
    },
  }
}

/** Data that the mall already has about a shop's company. */
export const knownOf = (shop: Shop) => ({
  shopName: shop.name,
  shopId: shop.id,
  realName: shop.realName,
  idCardNumber: shop.idCardNumber,
  phone: shop.phone,
  idCardFrontImageUrl: shop.documents.idCardFrontImageUrl,
  idCardBackImageUrl: shop.documents.idCardBackImageUrl,
  idCardHandImageUrl: shop.documents.idCardHandImageUrl,
  businessImageUrl: shop.documents.businessImageUrl,
})

/** Applications of running shops. */
export function createShopReviews(shops: ReturnType<typeof createShops>) {
  const reviews = {
    /** An application to become a supplier's franchise store. */
    agreement: createReviews<FranchiseApplication>(),
    factory: createReviews<CompanyDocuments>(),
    /** A franchise store's company data. */
    store: createReviews<CompanyDocuments>(),
  }
  const documentsOf = (shop: Shop, bankName: string, accountNumber: string): CompanyDocuments => ({
    ...knownOf(shop),
    companyUrl: shop.logo,
    accountLicenseImage: shop.documents.businessImageUrl,
    accountName: shop.companyName,
    accountNumber,
    bankName,
    branchName: `${bankName}开发区支行`,
  })
  const factory = shops.byId('516')!
  const documents = documentsOf(factory, '中国农业银行', '6228480010011223344')
  reviews.factory.send(factory.id, {
    ...documents,
    slogan: '产地直供，新鲜到店',
    storeQrCodeUrl: factory.logo,
  })
  reviews.factory.decide(1)
  const store = shops.byId('502')!
  reviews.store.send(store.id, documentsOf(store, '中国建设银行', '6217000010098765432'))
  reviews.store.decide(2, '门头照片看不清招牌，请重新拍摄')
  return reviews
}
