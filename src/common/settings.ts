/**
 * Settings from the build's environment, and the running version. Read each setting by its full name: the build inserts
 * its value there, whereas `import.meta.env` alone would insert every variable, secrets of the build machine included.
 */
export const appConfig = {
  /** Name (dotted) and code of the running version; empty until the phone has reported them. */
  SDKVN: '',
  versionCode: '',

  // Servers
  /** The mall's two addresses, which have different paths. */
  baseUrl: import.meta.env.APP_BASE_URL,
  Url: import.meta.env.APP_URL,
  /** Orders of goods scanned in a shop. */
  scanUrl: import.meta.env.APP_SCAN_URL,
  /** Live rooms and short videos. */
  wxUrl: import.meta.env.APP_WX_URL,
  /** The agent programme. */
  agentUrl: import.meta.env.APP_AGENT_URL,
  agentUrlping: import.meta.env.APP_PING_URL,
  embeddedActivityCenter: import.meta.env.APP_EMBEDDED_ACTIVITY_CENTER,
  newServiceCenter: import.meta.env.APP_NEW_SERVICECENTER,
  /** The partner who issues shopping vouchers, and the mall's token there. */
  newVor: import.meta.env.APP_NEW_VOR,
  vorToken: import.meta.env.APP_VOR_TOKEN,
  /** The promotion market. */
  promotion: import.meta.env.APP_PROMOTION,
  promotionProxy: import.meta.env.APP_PROMOTION_PROXY,
  /** The middle platform, with data about goods explained in live rooms. */
  ztUrl: import.meta.env.APP_ZT_URL,
  /** The meal-coupon server, which has a single address. */
  couponUrl: import.meta.env.APP_COUPON_URL,
  /** Storage for uploads that another server has authorized. */
  storageUrl: import.meta.env.APP_STORAGE,
  /** The map service. */
  mapUrl: import.meta.env.APP_MAP_URL,
  mapKey: import.meta.env.APP_MAP_KEY,
  /** Its web page that marks a place, for phones without a map app. */
  mapMarkerUrl: import.meta.env.APP_MAP_MARKER,

  // Identifiers of this app and the sibling app
  pnameVrelAnd: import.meta.env.APP_ANDROID_PACKAGE,
  pnameDornikAnd: import.meta.env.APP_SIBLING_ANDROID_PACKAGE,
  siblingIosAddress: import.meta.env.APP_SIBLING_IOS_ADDRESS,
  wxwebappid: import.meta.env.APP_WECHAT_APP_ID,
  /** The mall's mini program in WeChat, and its web site. */
  miniProgram: import.meta.env.APP_MINI_PROGRAM,
  site: import.meta.env.APP_SITE,
  /** Hosts the web chat of the promotion market's customer service. */
  h5Site: import.meta.env.APP_H5_SITE,
  /** Where invited people register, and where users apply for a franchise store. */
  registration: import.meta.env.APP_REGISTRATION,
  franchise: import.meta.env.APP_FRANCHISE,
  /** The web site on which merchants run their shop. */
  merchantSite: import.meta.env.APP_MERCHANT_SITE,
  /** The page on which customers pay a shop after scanning its code. */
  payeePage: import.meta.env.APP_PAYEE_PAGE,
  /** Where to install WeChat: the phone's store, or else its web site. */
  weChatStores: {
    android: import.meta.env.APP_WECHAT_ANDROID_STORE,
    ios: import.meta.env.APP_WECHAT_IOS_STORE,
  },
  weChatSite: import.meta.env.APP_WECHAT_SITE,
  /** WeChat's authorization page. */
  weChatAuthorize: import.meta.env.APP_WECHAT_AUTHORIZE,
  /** Company and group of the mall's own customer service. */
  serviceAccessId: import.meta.env.APP_SERVICE_ACCESS_ID,
  servicePeerId: import.meta.env.APP_SERVICE_PEER_ID,
  /** Companies whose customer service starts with a robot, with the robot's name, by access id. */
  serviceNames: {
    [import.meta.env.APP_SERVICE_ACCESS_ID]: 'Nimra',
    ...JSON.parse(import.meta.env.APP_SERVICE_NAMES),
  } as Record<string, string | undefined>,
  /** Shops whose id is shown to the service agent. */
  labelledShopIds: import.meta.env.APP_SERVICE_LABELLED_SHOPS.split(','),
  /** The mall's hotline, digits only. */
  servicePhone: import.meta.env.APP_SERVICE_PHONE,
  /** The web site's official registration number. */
  filingNumber: import.meta.env.APP_FILING_NUMBER,
  /** An article on how to install this app from within WeChat. */
  article: import.meta.env.APP_ARTICLE,
  /** A tracking page for parcels that the mall's couriers do not know. */
  parcelTrackingUrl: import.meta.env.APP_PARCEL_TRACKING,
  /** Returns the phone's public IP address. */
  ipEcho: import.meta.env.APP_IP_ECHO,
  SDKAppID: Number(import.meta.env.APP_IM_APP_ID),
  portalAppId: import.meta.env.APP_PORTAL_APP_ID,

  /** The URL scheme with which payment apps return to this one. */
  returnScheme: 'TavixAIOpenApi',

  /** Enables WeChat payments in the app. */
  wxPayIsAppId: true,
}

/** Keys shared with the servers. Never log or show them. */
export const sharedKeys = {
  cipherKey: import.meta.env.APP_CIPHER_KEY,
  cipherIv: import.meta.env.APP_CIPHER_IV,
  /** Part of the signature of requests for SMS codes. */
  messageKey: import.meta.env.APP_MESSAGE_KEY,
}

/** Base addresses for picture and file paths. */
export const $globalData = {
  imgurlVrel: import.meta.env.APP_IMAGES,
  imgurlKelvo: import.meta.env.APP_IMAGES_KELVO,
  imgurlKelvoOne: import.meta.env.APP_IMAGES_KELVO_ONE,
  fileServiceBaseUrl: import.meta.env.APP_FILES,
}
