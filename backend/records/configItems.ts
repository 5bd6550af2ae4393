/*
 * Supplies the content items as one flat list in which `appCode` tells the groups apart: services,
 * hotlines, banners and the articles spread in from their own module. `service` and `hotline` fill
 * in the fields that the items of their group share. `configItems` is a function, so each call
 * builds a new list, though the article objects in it are shared between calls.
 */
import type { ConfigItem } from '../../src/common/api/configItems'
import { picture } from '../pictures'
import { articles } from './articles'

/**
 * `extendField` is JSON text, not an object. It is written even without a fourth argument, as
 * {"onlynuymber":""}, so a reader can parse it for every service. Some services have an empty
 * `content` and are told apart only by name and `onlynuymber`. The misspelt key is part of the
 * data, so renaming it here changes what readers receive.
 */
const service = (name: string, emoji: string, content: string, onlynuymber = ''): ConfigItem => ({
  appCode: 'MY_SERVICE',
  name,
  content,
  resource: picture.sign(emoji),
  extendField: JSON.stringify({ onlynuymber }),
})

/**
 * `content` holds the phone numbers, several of them separated by commas without spaces. The type
 * of hotline goes into `extendField` as a number, as in {"hotlinePhone":10}, and two entries may
 * share it.
 */
const hotline = (hotlinePhone: 10 | 20, name: string, content: string): ConfigItem => ({
  appCode: 'CUSTOMER_SERVICE_HOTLINE',
  name,
  content,
  resource: '',
  extendField: JSON.stringify({ hotlinePhone }),
})

/** Content that the mall's staff can change without a new version of the app: banners, menus, hotlines. */
export const configItems = (): ConfigItem[] => [
  {
    appCode: 'INVITE_FRIENDS',
    name: '邀请好友',
    content: '/pages/subPackage/mine/share',
    resource: picture.banner('邀请好友 一起省', '好物分享，双方得礼', '1f381,1f48c', 1, 702, 180),
    extendField: '',
  },

  service('商家入驻', '1f3ea', '', 'shangjiaruzhu'),
  service('主播中心', '1f3a4', '', 'zhubozhongxin'),
  service('我的销售', '1f4c8', '/pages_user/my/salesPerformance', 'wodexiaoshou'),
  service('好物专区', '1f9fa', '/pages_service/goodProductsZone/index'),
  service('推广专区', '1f4e3', '/pages_service/goodProductsZone/share'),
  service('招聘销售员', '1f4bc', '/pages_service/salesperson/detail?id=1'),
  service('订单消息', '1f514', '/pages_service/notice'),
  service('销售工作台', '1f9ee', '/pages_my_sales/index'),
  service('我的券包', '1f39f-fe0f', '/pages_coupon/myCoupon', 'wodiquanbao'),
  service('我的收藏', '2b50', '/pages/subPackage/mine/collect'),
  service('我的粉丝', '1f46b', '/pages/subPackage/mine/fans/shareFans'),
  service('推广明细', '1f4ca', '/pages/subPackage/mine/vipUserDetail/index', 'yonghuxiangqing'),
  service('达标人数', '1f3af', '/pages/subPackage/mine/vipUserDetail/vipComplate'),
  service('奖励达标', '1f3c6', '/pages/subPackage/mine/vipUserDetail/prxoy'),
  service('分享邀请', '1f48c', '', 'fenxiangyaoqing'),
  service('账号管理', '1f511', '/pages_user/my/accountManage'),
  service('申请加盟', '1f91d', '/pages/subPackage/mine/applyToJoin'),
  service('运营中心', '1f30f', '/pages/subPackage/mine/yunyinIntroduce'),
  service('服务账户', '1f4b0', '/pages_service/account/index'),
  service('好收银账户', '1f9fe', '/pages_shop/myShop/utilities/integral/index?walletType=GENET'),
  service('提取货款', '1f4b5', '/pages_shop/myShop/utilities/integral/withdraw?walletType=ORDINARY'),
  service('在线客服', '1f3a7', '/pages_service/customer', 'zaixiankehu'),
  service('消费维权', '1f6e1-fe0f', '', 'xiaofeiweiquan'),
  service('意见反馈', '1f4dd', '/pages/subPackage/mine/feedBack/index'),
  // Only for the mall's web site.
  service('下载APP', '1f4f1', '', 'xiazaiAPP'),

  {
    appCode: 'SINCERELY_INVITE',
    name: '诚邀加盟',
    content: '',
    resource: picture.banner('诚邀合作伙伴', '开一家家门口的好店', '1f3ea,1f91d', 2, 702, 180),
    extendField: '',
    type: 120,
    skip: '/pages_news/Franchise',
    typeContent: '',
    description: '',
  },

  ...articles,

  hotline(10, '全国客服热线', '400-000-1688,400-000-1699'),
  hotline(20, '合规监督', '021-0000-1688'),
  hotline(20, '廉洁举报', '021-0000-1699'),
]
