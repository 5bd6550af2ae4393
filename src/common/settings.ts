const environment = import.meta.env

/** What the app must know of the world around it. Fixed when it is built, but for the running version. */
export const appConfig = {
  /** Name (dotted) and code of the running version; empty until the phone has told them. */
  SDKVN: '',
  versionCode: '',

  // Addresses of the servers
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
  /** The partner who issues shopping vouchers, and the token that he gave the mall. */
  newVor: environment.APP_NEW_VOR,
  vorToken: environment.APP_VOR_TOKEN,
  /** The promotion market. */
  promotion: environment.APP_PROMOTION,
  promotionProxy: environment.APP_PROMOTION_PROXY,
  /** The middle platform, which knows the goods explained in a live room. */
  ztUrl: environment.APP_ZT_URL,
  /** The one address of the meal-coupon server. */
  couponUrl: environment.APP_COUPON_URL,
  /** Takes files for which one of the servers has given a key. */
  storageUrl: environment.APP_STORAGE,
  /** The map service: finds places and tells where a spot lies. */
  mapUrl: environment.APP_MAP_URL,
  mapKey: environment.APP_MAP_KEY,
  /** Its web page that marks a place, for phones without a map app. */
  mapMarkerUrl: environment.APP_MAP_MARKER,

  // Names by which others know this app
  pnameVrelAnd: environment.APP_ANDROID_PACKAGE,
  pnameDornikAnd: environment.APP_SIBLING_ANDROID_PACKAGE,
  siblingIosAddress: environment.APP_SIBLING_IOS_ADDRESS,
  wxwebappid: environment.APP_WECHAT_APP_ID,
  /** The mall's mini program in WeChat, and its web site. */
  miniProgram: environment.APP_MINI_PROGRAM,
  site: environment.APP_SITE,
  /** Has the web chat of the promotion market's service. */
  h5Site: environment.APP_H5_SITE,
  /** Where people register who have been invited, and where they apply for a franchise store. */
  registration: environment.APP_REGISTRATION,
  franchise: environment.APP_FRANCHISE,
  /** Where merchants run their shop at a computer. */
  merchantSite: environment.APP_MERCHANT_SITE,
  /** Where customers pay a shop whose code they have scanned. */
  payeePage: environment.APP_PAYEE_PAGE,
  /** Where people get WeChat who do not have it: from the phone's own store, and else from its web site. */
  weChatStores: { android: environment.APP_WECHAT_ANDROID_STORE, ios: environment.APP_WECHAT_IOS_STORE },
  weChatSite: environment.APP_WECHAT_SITE,
  /** Where its own browser asks for its user. */
  weChatAuthorize: environment.APP_WECHAT_AUTHORIZE,
  /** The company and the group of the mall's own customer service. */
  serviceAccessId: environment.APP_SERVICE_ACCESS_ID,
  servicePeerId: environment.APP_SERVICE_PEER_ID,
  /** The companies whose service begins with a robot, and what it is called, by their access ids. */
  serviceNames: {
    [environment.APP_SERVICE_ACCESS_ID]: 'Nimra',
    ...JSON.parse(environment.APP_SERVICE_NAMES),
  } as Record<string, string | undefined>,
  /** The service sees which of these shops somebody asks about. */
  labelledShopIds: environment.APP_SERVICE_LABELLED_SHOPS.split(','),
  /** Whom users call: digits alone. */
  servicePhone: environment.APP_SERVICE_PHONE,
  /** Under which the authorities know the web site. */
  filingNumber: environment.APP_FILING_NUMBER,
  /** Tells how to get this app from within WeChat. */
  article: environment.APP_ARTICLE,
  /** Looks up parcels that the mall's couriers do not know. */
  parcelTrackingUrl: environment.APP_PARCEL_TRACKING,
  /** Tells under which address the internet knows the phone. */
  ipEcho: environment.APP_IP_ECHO,
  SDKAppID: Number(environment.APP_IM_APP_ID),
  portalAppId: environment.APP_PORTAL_APP_ID,

  /** By which payment apps lead back to this one. */
  returnScheme: 'TavixAIOpenApi',

  /** WeChat app pay is offered only while this is true. */
  wxPayIsAppId: true,
}

/** Keys shared with the servers. They are never logged or shown. */
export const sharedKeys = {
  cipherKey: environment.APP_CIPHER_KEY,
  cipherIv: environment.APP_CIPHER_IV,
  /** Mixed into the signature of every request for an SMS code. */
  messageKey: environment.APP_MESSAGE_KEY,
}

/** Base addresses that pages put in front of picture and file paths. */
export const $globalData = {
  imgurlVrel: environment.APP_IMAGES,
  imgurlKelvo: environment.APP_IMAGES_KELVO,
  imgurlKelvoOne: environment.APP_IMAGES_KELVO_ONE,
  fileServiceBaseUrl: environment.APP_FILES,
}
