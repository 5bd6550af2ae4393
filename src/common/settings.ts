const environment = import.meta.env

/** Settings from the build's environment, and the running version. */
export const appConfig = {
  /** Name (dotted) and code of the running version; empty until the phone has reported them. */
  SDKVN: '',
  versionCode: '',

  // Servers
  /** The mall. */
  baseUrl: environment.APP_BASE_URL,
  Url: environment.APP_URL,
  /** Orders of goods scanned in a shop. */
  scanUrl: environment.APP_SCAN_URL,
  /** Live rooms and short videos. */
  wxUrl: environment.APP_WX_URL,
  /** The agent programme. */
  agentUrl: environment.APP_AGENT_URL,
  agentUrlping: environment.APP_PING_URL,
  embeddedActivityCenter: environment.APP_EMBEDDED_ACTIVITY_CENTER,
  newServiceCenter: environment.APP_NEW_SERVICECENTER,
  /** The partner who issues shopping vouchers, and the mall's token there. */
  newVor: environment.APP_NEW_VOR,
  vorToken: environment.APP_VOR_TOKEN,
  /** The promotion market. */
  promotion: environment.APP_PROMOTION,
  promotionProxy: environment.APP_PROMOTION_PROXY,
  /** The middle platform, with data about goods explained in live rooms. */
  ztUrl: environment.APP_ZT_URL,
  /** The meal-coupon server, which has a single address. */
  couponUrl: environment.APP_COUPON_URL,
  /** Storage for uploads that another server has authorized. */
  storageUrl: environment.APP_STORAGE,
  /** The map service. */
  mapUrl: environment.APP_MAP_URL,
  mapKey: environment.APP_MAP_KEY,
  /** Its web page that marks a place, for phones without a map app. */
  mapMarkerUrl: environment.APP_MAP_MARKER,

  // Identifiers of this app and the sibling app
  pnameVrelAnd: environment.APP_ANDROID_PACKAGE,
  pnameDornikAnd: environment.APP_SIBLING_ANDROID_PACKAGE,
  siblingIosAddress: environment.APP_SIBLING_IOS_ADDRESS,
  wxwebappid: environment.APP_WECHAT_APP_ID,
  /** The mall's mini program in WeChat, and its web site. */
  miniProgram: environment.APP_MINI_PROGRAM,
  site: environment.APP_SITE,
  /** Hosts the web chat of the promotion market's customer service. */
  h5Site: environment.APP_H5_SITE,
  /** Where invited people register, and where users apply for a franchise store. */
  registration: environment.APP_REGISTRATION,
  franchise: environment.APP_FRANCHISE,
  /** The web site on which merchants run their shop. */
  merchantSite: environment.APP_MERCHANT_SITE,
  /** The page on which customers pay a shop after scanning its code. */
  payeePage: environment.APP_PAYEE_PAGE,
  /** Where to install WeChat: the phone's store, or else its web site. */
  weChatStores: { android: environment.APP_WECHAT_ANDROID_STORE, ios: environment.APP_WECHAT_IOS_STORE },
  weChatSite: environment.APP_WECHAT_SITE,
  /** WeChat's authorization page. */
  weChatAuthorize: environment.APP_WECHAT_AUTHORIZE,
  /** Company and group of the mall's own customer service. */
  serviceAccessId: environment.APP_SERVICE_ACCESS_ID,
  servicePeerId: environment.APP_SERVICE_PEER_ID,
  /** Companies whose customer service starts with a robot, with the robot's name, by access id. */
  serviceNames: {
    [environment.APP_SERVICE_ACCESS_ID]: 'Nimra',
    ...JSON.parse(environment.APP_SERVICE_NAMES),
  } as Record<string, string | undefined>,
  /** Shops whose id is shown to the service agent. */
  labelledShopIds: environment.APP_SERVICE_LABELLED_SHOPS.split(','),
  /** The mall's hotline, digits only. */
  servicePhone: environment.APP_SERVICE_PHONE,
  /** The web site's official registration number. */
  filingNumber: environment.APP_FILING_NUMBER,
  /** An article on how to install this app from within WeChat. */
  article: environment.APP_ARTICLE,
  /** A tracking page for parcels that the mall's couriers do not know. */
  parcelTrackingUrl: environment.APP_PARCEL_TRACKING,
  /** Returns the phone's public IP address. */
  ipEcho: environment.APP_IP_ECHO,
  SDKAppID: Number(environment.APP_IM_APP_ID),
  portalAppId: environment.APP_PORTAL_APP_ID,

  /** The URL scheme with which payment apps return to this one. */
  returnScheme: 'TavixAIOpenApi',

  /** Enables WeChat payments in the app. */
  wxPayIsAppId: true,
}

/** Keys shared with the servers. Never log or show them. */
export const sharedKeys = {
  cipherKey: environment.APP_CIPHER_KEY,
  cipherIv: environment.APP_CIPHER_IV,
  /** Part of the signature of requests for SMS codes. */
  messageKey: environment.APP_MESSAGE_KEY,
}

/** Base addresses for picture and file paths. */
export const $globalData = {
  imgurlVrel: environment.APP_IMAGES,
  imgurlKelvo: environment.APP_IMAGES_KELVO,
  imgurlKelvoOne: environment.APP_IMAGES_KELVO_ONE,
  fileServiceBaseUrl: environment.APP_FILES,
}
