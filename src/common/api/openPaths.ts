/**
 * Request paths that every operator's servers name differently. To connect the app to other servers, replace them here:
 * the API catalogue, the stand-in backend and the tests use these. All other paths are the same on all servers and are
 * written in the catalogue.
 *
 * Each path is named after its request. The catalogue declares the fields of request and response, and whether the path
 * follows `APP_BASE_URL` (`mall`, `post`) or `APP_URL` (`mall2`): search this folder for `openPaths.cart.addCartGoods`.
 * Fields that differ too are marked with `@open` there. `docs/servers.md` describes what else to do.
 */
export const openPaths = {
  signIn: {
    passwordLogin: '/api/common/passwordLogin',
    /** From WeChat's browser. */
    webSignIn: '/api/common/webSignIn',
    sendSmsCode: '/api/common/sendSmsCode',
    /** Registers the phone for push messages. */
    bindRegistrationIDWithToken: '/api/common/push/bind',
  },
  account: {
    /** Changes the user's name or picture. */
    updateUserAttr: '/api/omryuser/updateUserAttr',
    realNameStatus: '/api/omryuser/realNameStatus',
    queryBoundCard: '/api/shop/queryUnionPayCard',
    /** Whether the account can be closed, and the SMS code that confirms it. */
    cancellationPreCheck: '/api/omryuser/cancellationPreCheck',
    smsCodeCheck: '/api/omryuser/smsCodeCheck',
  },
  inviters: {
    queryInviterRelation: '/api/common/omryuser/queryInviter',
    queryInviterCandidate: '/api/common/omryuser/queryInviterCandidate',
    bindInviterRelation: '/api/common/omryuser/bindInviter',
  },
  addresses: {
    listUserAddresses: '/api/mobile/user-address/list',
    queryDefaultAddress: '/api/mobile/user-address/default',
    addUserAddress: '/api/mobile/user-address/add',
    saveUserAddress: '/api/mobile/user-address/update',
    deleteUserAddress: '/api/mobile/user-address/delete',
    changeOrderAddress: '/api/vrelorder/changeOrderAddress',
  },

  /** What the mall's staff enters. */
  content: {
    listLinks: '/api/common/link/list',
    listNavigation: '/api/common/link/navigation',
    getAgreement: '/api/common/agreement/getById',
    queryRightsHotline: '/api/common/hotline/list',
    getShareChoice: '/api/common/activity/setting',
    /** Mini-program codes for the posters of goods and shops. */
    getShareCode: '/api/common/xcx/getShareCode',
    readNotice: '/api/noticeInfo/read',
  },
  goods: {
    countClick: '/api/common/product/click',
    addSearchRecord: '/api/common/search/addRecord',
    toggleCollect: '/api/product-collect/toggle',
  },
  shops: {
    queryShop: '/api/common/shop/queryShop',
    searchShops: '/api/common/shop/searchShop',
    isShopCollected: '/api/shop/isCollected',
    collectShop: '/api/shop/collect',
    cancelShopCollect: '/api/shop/cancelCollect',
  },

  cart: {
    getCartCount: '/api/shopcart/getCartCount',
    addCartGoods: '/api/shopcart/addCartGoods',
    removeCartGoods: '/api/shopcart/removeCartGoods',
  },
  orders: {
    createMemberOrder: '/api/vrelorder/createOrder',
    createLiveOrder: '/api/vrelorder/createLiveOrder',
    createGiftOrder: '/api/live/createGiftOrder',
    /** Whether a new order can be paid yet. */
    pollOrderCreated: '/api/vrelorder/isOrderCreated',
    queryOrderDetail: '/api/vrelorder/queryOrderDetail',
    cancelMemberOrders: '/api/vrelorder/cancelOrder',
    updateAfterSaleStatus: '/api/afterSale/updateStatus',
    /** For a store's purchases. */
    updateGreenAfterSale: '/api/green-sales/update-status',
  },
  payment: {
    /** Parameters for WeChat and Alipay. */
    getWxPayKey: '/api/wxpayment/appPay',
    /** For quick sales. */
    getWxPayKey2: '/api/wxpayment/quickSaleAppPay',
    getAliPayKey: '/api/alipayment/appPay',
    queryUnionPayOrderState: '/api/common/unionPay/orderState',
  },
  vouchers: {
    queryVoucherBalance: '/api/common/voucher/balance',
    queryVoucherTypeFlag: '/api/common/voucher/type-flag',
    /** The lists of each kind of vouchers. */
    promotion: {
      listAccounts: '/api/voucher/promotion/balance-detail',
      listReceived: '/api/voucher/promotion/received',
      listSpent: '/api/voucher/promotion/spent',
    },
    lunvar: {
      listAccounts: '/api/voucher/lunvar/balance-detail',
      listReceived: '/api/voucher/lunvar/received',
      listSpent: '/api/voucher/lunvar/spent',
    },
  },

  /** For merchants. */
  myShop: {
    queryMyShop: '/api/common/shop/queryMyShop',
    checkSmsCode: '/api/common/shop/checkSmsCode',
    updateShopInfo: '/api/common/shop/updateShopInfo',
    queryGoodsForEdit: '/api/center/queryGoodsForEdit',
    listLogisticsCompanies: '/api/common/logistics/company/list',
    deliverOrder: '/api/order/deliver',
    updateOrderLogistics: '/api/order/updateLogistics',
    auditOrderRefund: '/api/shop/auditOrderRefund',
    queryServiceAccount: '/api/vrelOrder/queryShopTXMoney',
  },

  /** Live rooms. These paths follow `APP_WX_URL`. */
  live: {
    /** The room as shown to guests. */
    visitRoom: '/portal/liveRoom/visit',
    enterRoom: '/portal/liveRoom/enter',
    /** Counts viewers. */
    joinRoom: '/portal/livingUserCount/join',
    reportWatching: '/portal/livingUserCount/watch',
    likeRoom: '/portal/livingCount/give',
    getPinnedMessage: '/portal/liveRoom/getBulletScreenStick',
    giveGift: '/portal/api/gift/give',
    /** Gifts that the viewer has bought. */
    listOwnedGifts: '/portal/api/gift/backpack/list',
    giveOwnedGift: '/portal/api/gift/backpack/give',
  },
}
