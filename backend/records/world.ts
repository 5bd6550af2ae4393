import { addressBooks, createAddresses } from './addresses'
import { agreements } from './agreements'
import { createBankCards } from './bankCards'
import { createBook } from './book'
import { seedBook } from './bookSeeds'
import { createCatalogue } from './catalogue'
import { createCorporateCards } from './corporateCards'
import { createCounter, seedCounterSales } from './counter'
import { configItems } from './configItems'
import { createFaceChecks } from './faceChecks'
import { franchiseApplications } from './franchiseApplications'
import type { Feedback } from './feedback'
import { createLiveAccounts } from './liveAccounts'
import { orderSeeds } from './orderSeeds'
import { payChannels } from './payChannels'
import { people } from './people'
import { createOutsideAccounts } from './outsideAccounts'
import { createPurchaseCarts } from './purchaseCarts'
import { quickSaleSeeds } from './quickSaleSeeds'
import { createReleases } from './releases'
import { createRemittances, seedRemittances } from './remittances'
import { createShopReviews } from './shopReviews'
import { createSignIns } from './signIns'
import { createSmsCodes } from './smsCodes'
import { createSpecifications } from './specifications'
import { createStoreInvitations } from './storeInvitations'
import { seedStore } from './storeSeeds'
import { createUsers } from './users'

/** The network condition between app and servers. */
export type NetworkState = 'fine' | 'gone' | 'hotel' | 'losesAnswers' | 'breaks' | 'empty'

export type World = ReturnType<typeof createWorld>

/** All data of the servers. Every view is derived from these records. */
export function createWorld() {
  const catalogue = createCatalogue()
  const users = createUsers(people(), catalogue.shops)
  const addresses = createAddresses(addressBooks)
  const { orders, afterSales } = orderSeeds({ users, addresses, ...catalogue })
  seedCounterSales(orders, catalogue.shops)
  seedStore({ orders, users, addresses, ...catalogue })
  const quickSales = quickSaleSeeds({ users, addresses, orders, ...catalogue })
  const storeInvitations = createStoreInvitations(catalogue.shops, users)
  const book = createBook({ orders, storeInvitations, ...catalogue })
  const remittances = createRemittances(({ shopId: owner, supplierId, amount }, at) =>
    book.write({ owner, wallet: 'funds', kind: 'remittance', amount, supplierId, at }),
  )
  seedRemittances(remittances)
  seedBook(book)
  return {
    /** Network and server conditions, set on the page of switches. */
    conditions: {
      delay: 0,
      network: 'fine' as NetworkState,
      promotionSuspended: false,
      /** In ms. How much later than the phone the mall is notified of a successful payment. */
      paymentDelay: 0,
      /** Whether requests with missing, wrong or unknown fields are refused. */
      checksFields: true,
    },
    /** Uploaded files by name. */
    uploads: new Map<string, File>(),
    releases: createReleases(),
    users,
    /** These servers have their own sign-ins for the mall's users. */
    liveSignIns: createSignIns(),
    promotionSignIns: createSignIns(),
    mealSignIns: createSignIns(),
    liveAccounts: createLiveAccounts(users, catalogue.feed),
    smsCodes: createSmsCodes(),
    outsideAccounts: createOutsideAccounts(),
    faceChecks: createFaceChecks(),
    bankCards: createBankCards(users),
    corporateCards: createCorporateCards(users),
    shopReviews: createShopReviews(catalogue.shops),
    specifications: createSpecifications(),
    orders,
    book,
    remittances,
    storeInvitations,
    quickSales,
    counter: createCounter(),
    afterSales,
    purchaseCarts: createPurchaseCarts(catalogue.goods),
    feedback: [] as Feedback[],
    franchiseApplications: franchiseApplications(),
    payChannels: payChannels(),
    agreements: agreements(),
    configItems: configItems(),
    addresses,
    ...catalogue,
  }
}
