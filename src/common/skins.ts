import { $globalData } from './settings'
import { getStored, setStored } from './stored'

/** A skin of the app: colours, which pages read as CSS variables, and pictures. */
export interface ThemeSkin {
  theme: 'yellow' | 'green'
  /** The name shown to users. */
  themeText: string
  themeColor: string
  promotionThemeColor: string
  textWhite?: string
  textMain?: string
  textLight?: string
  /** Preview of the skin, and the badge for the selected one. */
  url: string
  activeUrl: string
  color: { name: string; value: string }[]
  images: Record<string, string>
}

declare module './stored' {
  interface Stored {
    themeSkin: ThemeSkin
    /** The skin's colours as an inline style. */
    skin: string
  }
}

/** Variable, and its value in the yellow and the green skin. The theme colour comes first. */
const colours: [name: string, yellow: string, green?: string][] = [
  ['--theme-color', '#FFA028', '#24C163'],
  ['--superTitle-color', '#000000'],
  ['--firstLevelTitle-color', '#333333', '#333333'],
  ['--secondLevelTitle-color', '#666666', '#666666'],
  ['--secondaryText-color', '#999999', '#999999'],
  ['--border-color', '#E9E9E9', '#E9E9E9'],
  ['--divider-color', '#F4F4F4', '#F4F4F4'],
  ['--card-color', '#FFFFFF', '#FFFFFF'],
  ['--card-color-rgb', '255,255,255'],
  ['--bg-color', '#F9F9F9', '#F9F9F9'],
  ['--light-bg-color', 'rgba(255,83,20,0.05)', 'rgba(23,191,156,0.05)'],
  ['--price-color', '#FF2D26', '#FF2D26'],
  ['--greyGradientStart-color', '#EEEEEE', '#EEEEEE'],
  ['--greyGradientStop-color', '#CCCCCC', '#CCCCCC'],
  ['--gradientStart-color', '#FFBC2B', '#61DC5B'],
  ['--gradientStop-color', '#FFA028', '#24C163'],
  ['--success-color', '#8CDD45', '#24C163'],
  ['--error-color', '#FF685A', '#FF6767'],
  ['--warn-color', '#FF7516', '#FFA34A'],
  ['--info-color', '#FFCE29', '#FFD853'],
  ['--theme-promotion-color', '#1A76FF', '#1A76FF'],
  ['--gradientStart-promotion-color', '#FF9317', '#34DDA2'],
  ['--gradientStop-promotion-color', '#FF5314', '#17BF9C'],
  ['--gradientStart-area-color', '#fff9ca', '#A9FD86'],
  ['--gradientStop-area-color', '#ffece5', '#FFF9CA'],
  ['--color-golden-color', '#fae7cf', '#e2f6db'],
  ['--login-botton-text-color', '#FFA028', '#24C163'],
  ['--login-botton-bg-color', 'rgba(255,160,40,0.2)', 'rgba(36,193,99,0.2)'],
  ['--theme-account-color', '#ff9100', '#00992e'],
]

/** Pictures that exist in the colours of each skin. */
const pictures = `
  homeTabImage homeTabActiveImage myTabImage myTabActiveImage enterpriseInfoTabImage
  enterpriseInfoActiveTabImage enterpriseCoopTabImage enterpriseCoopActiveTabImage AIsale
  enterpriseProductTabImage enterpriseProductActiveTabImage enterpriseNameBg enterpriseLogo
  enterpriseInfo enterpriseHonor enterPriseCoop enterPriseQualification enterprisePhone
  enterpriseEmail enterpriseAddress enterpriseJoin1 enterpriseJoin2 enterpriseJoin3 enterpriseJoin4
  mineBg arrowOfZemla loginImage checkInBg storeCollectionCodeBg pointsBg paymentBg bindToSuperiorsBg
  withdrawImmediatelyBg pointsMallBg homeTabDefault homeTabActive twoTabDefault twoTabActive
  shopCartTabDefault shopCartTabActive mineTabDefault mineTabActive walletImg promotionMineIcon1
  promotionMineIcon2 promotionMineIcon3 promotionMineIcon4 promotionMineIcon5 promotionMineIcon6
  promotionMineIcon7 promotionMineIcon8 promotionMineIcon9 promotionMineIcon10 promotionMineIcon11
  mineOrderIcon1 mineOrderIcon2 mineOrderIcon3 mineOrderIcon4 mineOrderIcon5 oneClickLoginBg
  feedBackUploadImg passwordLogo homeNavBgBottom homeNavBgTop withdrawalPassword
  purchaseGoodsSupplierIcon purchaseGoodsPointsIcon purchaseGoodsPhoneIcon purchaseGoodsAddressIcon
  purchaseGoodsDescIcon purchaseGoodsHonorIcon purchaseGoodsQualificationsIcon mealCouponHomeTopBgIcon
  mealCouponPhoneIcon mealCouponMyTopBgIcon mealCouponMyBuyOrderIcon mealCouponMyRechargeOrderIcon
  mealCouponMyBusinessOrderIcon mealCouponMyCollectIcon mealCouponMyPossessIcon
  mealCouponMyPaymentIcon mealCouponMyManageIcon mealCouponMyCardInfoIcon mealCouponMyPasswordIcon
  mealCouponpaymentRecordIcon mealCouponNoDataIcon mealCouponMyCollectNoDataIcon couponKelvoLogo
  couponCardBg couponCardBg2 submitSuccessBg mealCouponAccountBg mealCouponAccoutImage
  mealCouponAccoutImageLeft mealCouponAccoutImageright mealCouponAccoutDetailImage
  mealCouponAccoutDetailImageIcon mealCouponAccoutPwdBg mealCouponAccoutRecordIcon
  mealCouponAccoutIntegralImage mealCouponAccoutIntegralIcon mealCouponAccoutDetailIcon
  mealCouponOrderDetailIcon mealCouponBuyOrderDetailIcon
`

/** Pictures bundled with the app. */
const ownPictures = (theme: string): Record<string, string> => ({
  homeTabDefault: '/static/tabbar/home.png',
  homeTabActive: `/static/tabbar/home-${theme}-active.png`,
  twoTabDefault: '/static/tabbar/Zemla.png',
  twoTabActive: `/static/tabbar/Zemla-${theme}-active.png`,
  shopCartTabDefault: '/static/tabbar/shopCart.png',
  shopCartTabActive: `/static/tabbar/shopCart-${theme}-active.png`,
  mineTabDefault: '/static/tabbar/mine.png',
  mineTabActive: `/static/tabbar/mine-${theme}-active.png`,
  oneClickLoginBg: `/pages_login/static/app-plus/tel_login_${theme}.png`,
})

function skin(theme: ThemeSkin['theme'], themeText: string, more: Partial<ThemeSkin> = {}): ThemeSkin {
  const column = theme === 'yellow' ? 1 : 2
  const picture = (name: string) => `${$globalData.imgurlVrel}skins/${theme}/${name}.png`
  const color = colours.flatMap((row) => (row[column] ? [{ name: row[0], value: row[column] }] : []))
  return {
    theme,
    themeText,
    themeColor: color[0]!.value,
    promotionThemeColor: '#1A76FF',
    ...more,
    url: picture('preview'),
    activeUrl: picture('active'),
    color,
    images: {
      ...Object.fromEntries(
        pictures
          .trim()
          .split(/\s+/)
          .map((name) => [name, picture(name)]),
      ),
      ...ownPictures(theme),
    },
  }
}

/** The first skin is the default. */
export const themeSkins: [ThemeSkin, ThemeSkin] = [
  skin('yellow', '阳光黄', { textWhite: '#ffffff', textMain: '#333333', textLight: '#999999' }),
  skin('green', '新鲜绿'),
]

export const skinStyle = ({ color }: ThemeSkin) =>
  color.map(({ name, value }) => `${name}:${value}`).join(';')

export function saveSkin(skin: ThemeSkin) {
  setStored('themeSkin', skin)
  setStored('skin', skinStyle(skin))
}

/** The stored skin, with the values of this version of the app. */
export function currentSkin() {
  const { theme } = getStored('themeSkin') || themeSkins[0]
  return themeSkins.find((skin) => skin.theme === theme) ?? themeSkins[0]
}

/** Applies the colours to the whole document, so that popups outside a page have them too. */
export const applySkin = () => document.documentElement.setAttribute('style', skinStyle(currentSkin()))
