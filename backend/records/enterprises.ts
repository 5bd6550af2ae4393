import { picture } from '../pictures'

/** Suppliers' company profiles for franchise stores, by shop. */
export const enterprises: Record<string, { description: string; honors: string[] }> = {
  516: {
    description:
      '产地直供馆成立于2015年，总部位于宁夏银川，专注西北特色农产品与日用好物的源头直供。公司在贺兰山东麓、和田、长白山等地建有二十余个合作基地，配备自有分拣中心与冷链仓，日均发货能力超过两万件。我们为全国一千三百多家加盟店提供一件代发、整箱补货与联合营销服务，所有商品均由第三方机构逐批检测，并对每一批货保留可追溯的产地记录。门店下单后48小时内发货，坏损包赔，滞销商品可协商调换。欢迎各地门店到基地考察，与我们一起把好东西带到更多人的餐桌上。',
    honors: [
      ['龙头企业', '1f3c6'],
      ['守信单位', '1f947'],
      ['金牌供应', '1f396-fe0f'],
    ].map(([title = '', sign = '']) => picture.banner(title, '宁夏 · 银川', sign, 0, 548, 352)),
  },
  525: {
    description: '稻香人家扎根盘锦蟹田稻区，自有水田八千亩，从育秧到碾米都在一处完成。',
    honors: [picture.banner('好米金奖', '辽宁 · 盘锦', '1f33e', 3, 548, 352)],
  },
}
