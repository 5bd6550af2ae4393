/*
 * Assembles the content of the home tab: banners, navigation, areas of linked pictures and a popup
 * ad. Small helpers describe each destination as a `Target`, and `homeLink` or `target` then
 * replaces absent fields with empty strings. All but the ad is built once from the goods that
 * exist at that moment, so goods added or removed later do not change the links. Ids follow
 * positions in the lists, so moving an entry renumbers its neighbours.
 */
import type { DecorationArea, HomeLink, LinkAction, LinkItem, PopupAd } from '../../../src/common/api/home'
import { midnight } from '../../../src/common/dates'
import { day, timeText } from '../../dates'
import { picture } from '../../pictures'
import { productGroups } from './categories'
import { codePoints } from './emoji'
import type { createGoods } from './goods'

/** Target of a link: its code and the parameters that the code needs. */
interface Target {
  /**
   * Decides which other fields are filled: 122 and 124 carry just an id in `typeContent`, 123 adds
   * the name in `skip`, 120 has its path in `skip`, and 121 brings its whole text in
   * `description`.
   */
  type: LinkAction
  typeContent?: string
  skip?: string
  description?: string
  /** Id of a mini program. */
  url?: string
}

/**
 * `typeContent` tells apart links with the same path, such as the two live lists "video" and
 * "aiLiveVideo". For "catering" it stands alone, with an empty path.
 */
const page = (skip: string, typeContent = ''): Target => ({ type: 120, skip, typeContent })
const shop = (id: string): Target => ({ type: 122, typeContent: id })
const category = (name: string): Target => {
  // The name must match a type exactly. An unknown name raises no error: the id stays undefined
  // and ends up as an empty string in the link.
  const id = productGroups.flatMap(({ types }) => types).find((type) => type.name === name)?.id
  return { type: 123, typeContent: id, skip: name }
}
const zone = (name: string) => {
  const { typeContent: id } = category(name)
  // The page receives name and id as JSON in a single query parameter. Encoding is needed because
  // quotes, braces and Chinese characters cannot stand in a query as they are. An undefined id
  // would be missing from the JSON.
  return page(`/pages_goods/classify/zone?name=${encodeURIComponent(JSON.stringify({ name, id }))}`)
}
const couponCentre = '/pages/subPackage/home/receiveDiscountCoupons'
const coupons = page(`${couponCentre}?shopId=501`)
const newGoods: Target = { type: 127, typeContent: '61' }
const hotGoods: Target = { type: 127, typeContent: '62' }
const flashSale = (id: string) => page(`/pages_goods/flashSaleGoodsList?activityId=${id}`)
const website: Target = { type: 126, typeContent: 'https://www.example.com/' }

const guide: Target = {
  type: 121,
  description:
    '<h2>新人购物指南</h2><p>第一次来？三步就能把好物带回家。</p>' +
    '<h3>1 挑选</h3><p>在首页逛一逛，或者直接搜索想买的东西。商品页的评价都来自真实订单。</p>' +
    `<p><img src="${picture.banner('先领券 再下单', '店铺优惠券可与活动同享', '1f39f-fe0f,1f6cd-fe0f', 1)}" alt=""></p>` +
    '<h3>2 下单</h3><p>选好规格和数量，填好收货地址，支持微信、支付宝和提货券。</p>' +
    '<h3>3 收货</h3><p>生鲜坏损包赔，其他商品七天无忧退换。</p>',
}

/**
 * Used for tiles and the ad. It leaves out `url`, so a destination that relies on `url` has to go
 * through `homeLink`.
 */
const target = ({ type, typeContent = '', skip = '', description = '' }: Target) => ({
  type,
  typeContent,
  skip,
  description,
})

/**
 * The last two fields are defaults, which the navigation overrides for groups of goods by
 * spreading the link first and setting them afterwards.
 */
const homeLink = (id: number, title: string, image_url: string, to: Target): HomeLink => ({
  id: String(id),
  image_url,
  title,
  action_type: to.type,
  type_content: to.typeContent ?? '',
  skip: to.skip ?? '',
  description: to.description ?? '',
  url: to.url ?? '',
  cmd_parameter: '',
  cmd_android: 0,
})

export function createHomeContent({ named }: ReturnType<typeof createGoods>) {
  // Part of a name is enough, and the first match wins, so the order of the goods can decide where
  // a link leads. Without a match the link keeps its type but has an empty id.
  const goods = (name: string): Target => ({ type: 124, typeContent: named(name)?.id })

  // `as const` keeps each row a tuple. Otherwise its elements would all have the type string or
  // `Target`, and the destructuring below would not fit the parameters of `homeLink`.
  const banners = [
    ['鲜果节', '产地直采 · 坏果包赔', '🍓 🍊', category('时令水果')],
    ['新米上市', '五常稻花香 现磨现发', '🍚 🌾', goods('五常稻花香')],
    ['清仓秒杀', '三天三夜 低至六折', '⏰ 🛍️', flashSale('2')],
    ['一杯好茶', '云上茶事 明前新茶到店', '🍵 🫖', shop('507')],
    ['新人指南', '三步把好物带回家', '🎁 🧭', guide],
  ] as const
  const navigation = [
    ['直播好物', '🎬', page('/pages_live_app/live_list', 'video')],
    ['领券中心', '🧧', page(couponCentre)],
    ['热卖榜单', '🔥', hotGoods],
    ['应季上新', '🌱', newGoods],
    ['餐饮美食', '🍜', page('', 'catering')],
    ['AI直播', '🤖', page('/pages_live_app/live_list', 'aiLiveVideo')],
    ['招商加盟', '🤝', page('/pages/subPackage/home/leafEatingGrass/franchise')],
    ['门店体验', '🏬', page('/pages/subPackage/home/shopExperience')],
    ['区域特产', '🌶️', page('/pages/subPackage/home/pepper')],
    ['小程序', '📱', { type: 125, url: 'gh_000000000000', skip: 'pages/index/index' }],
  ] as const

  /**
   * One area for each layout pattern. The home tab shows the first ones with a single theme each, so that goods follow
   * directly below.
   */
  const areas = [
    area('box4', 346, 246, [
      ['咖啡时光', '☕', goods('小粒咖啡豆'), '现烘现发', 512],
      ['露营去', '⛺', shop('514'), '说走就走'],
      ['毛球星球', '🐱', zone('宠物生活'), '主子驾到'],
    ]),
    area('box1', 702, 144, [['周末秒杀', '🎉', flashSale('3'), '周六零点 全场五折']]),
    area('box6', 224, 88, [
      ['买菜', '🥬', category('新鲜蔬菜')],
      ['海鲜', '🦐', category('海鲜水产')],
      ['鲜花', '🌷', category('绿植花艺')],
    ]),
    area('box5', 161, 248, [
      ['下午茶', '🍰', shop('506'), '甜一下', 337],
      ['护肤', '🌸', shop('511')],
      ['好物', '🎁', zone('直供好物')],
    ]),
    area('box2', 341, 268, [
      ['降噪耳机', '🎧', goods('降噪头戴耳机'), '戴上就安静'],
      ['跑起来', '👟', goods('云感缓震跑鞋'), '脚下像踩着云'],
    ]),
    area('box8', 168, 273, [
      ['热卖', '🔥', hotGoods],
      ['上新', '🌱', newGoods],
      ['小程序', '📱', { type: 125, typeContent: 'stand-in', skip: 'from=home' }],
      ['加盟', '🤝', page('/pages_news/Franchise')],
    ]),
    area('box7', 224, 344, [
      ['连衣裙', '👗', category('女装'), '风一吹就好看'],
      ['四件套', '🛏️', goods('长绒棉四件套'), '越洗越软'],
      ['口红', '💄', goods('丝绒雾面口红'), '显白不拔干'],
    ]),
    area('box3', 341, 512, [
      ['沙发一整天', '🛋️', goods('布艺双人沙发'), '窝着不想起'],
      ['绿意到家', '🪴', goods('琴叶榕'), '氧气满满'],
    ]),
    area('box1', 702, 144, [['认识Tavix', '🌏', website, '好物 · 好生活']]),
  ].map((each, index): DecorationArea => ({ ...each, id: String(index + 1) }))

  // Ids are unique within a list only: banners and groups of goods both count from 1. The other
  // navigation entries start at 21, which leaves room for 20 groups. The home tab gets the first
  // two areas, so their order above decides what it shows.
  return {
    banners: banners.map(([title, text, art, to], index) =>
      homeLink(index + 1, title, picture.banner(title, text, signs(art), index), to),
    ),

    /** Groups of goods fill the upper row, all other entries the lower one. */
    navigation: [
      ...productGroups.map((group, index) => ({
        ...homeLink(
          index + 1,
          group.name,
          picture.sign(group.emoji),
          page(`/pages/subPackage/home/seedingNav?id=${group.id}`),
        ),
        cmd_parameter: group.id,
        cmd_android: 1 as const,
      })),
      ...navigation.map(([title, sign, to], index) =>
        homeLink(21 + index, title, picture.sign(codePoints(sign)), to),
      ),
    ],

    areas: areas.slice(0, 2),
    allAreas: areas,

    /** Changes every day. */
    get ad(): PopupAd {
      // Read from the clock at each access, unlike the rest, so the ad always runs from today's
      // midnight for one day, however long ago the content was created.
      const today = midnight(Date.now())
      return {
        id: '1',
        img: picture.banner('满50减5', '大山鲜果行 优惠券免费领', '1f9e7,1f353', 1, 560, 720),
        ...target(coupons),
        startTime: timeText(today),
        endTime: timeText(today + day),
      }
    },
  }
}

/**
 * Joins with commas, the form in which a banner takes several emojis: "🍓 🍊" becomes "1f353,1f34a".
 */
const signs = (emojis: string) => emojis.split(' ').map(codePoints).join()

/**
 * `size` replaces one dimension of the picture, and the pattern decides which.
 */
type Tile = [title: string, sign: string, to: Target, text?: string, size?: number]

/** A row of linked pictures. The first one may be larger: taller in "box4", wider in "box5". */
function area(pattern: string, width: number, height: number, tiles: Tile[]) {
  // Tile ids contain the pattern and the place, so two areas with the same pattern share ids such
  // as "box1-1". The caller gives the areas their own ids.
  return {
    pattern,
    areaContentVos: tiles.map(([title, sign, to, text = '', size], index): LinkItem => {
      // In "box4" the size is a height: its first tile measures 346 by 512, the others 346 by 246.
      // In any other pattern it is a width, as in "box5" with 337 by 248 beside tiles of 161 by
      // 248.
      const [w, h] = pattern === 'box4' ? [width, size ?? height] : [size ?? width, height]
      // Varies the look between neighbours without storing a tone: "咖啡时光" in first place gives 4 *
      // 3 + 0 = 12, "露营去" in second place 3 * 3 + 1 = 10.
      const tone = title.length * 3 + index
      return {
        id: `${pattern}-${index + 1}`,
        image: picture.banner(title, text, codePoints(sign), tone, w, h),
        title,
        ...target(to),
      }
    }),
  }
}
