/** The place where a bank account was opened, in the servers' format. */
export interface BankPlace {
  name: string
  id: string
}
export type BankRegion = [province: BankPlace, city: BankPlace]

/**
 * Provinces and cities as banks know them, including former names and places that are not cities. Some servers require
 * a city's full name ("石家庄市"), others the short one ("石家庄").
 *
 * Each line contains a province and the short names of its cities. The full name ends in "市", in the text after "+", or
 * is the text after "=". Cities are numbered from 1; "14:" continues with that number.
 */
const table = `
0011 北京市 0:北京市+
0012 天津市 0:天津市+
0013 河北省 石家庄 保定 沧州 承德 邯郸 衡水 廊坊 秦皇岛 唐山 邢台 张家口
0014 山西省 太原 长治 大同 晋城 离石 临汾 朔州 忻州 阳泉 榆次 运城 晋中 吕梁
0015 内蒙古自治区 呼和浩特 包头 阿拉善 巴彦淖尔 赤峰 呼伦贝尔 乌海 乌兰察布 锡林郭勒 兴安+盟 鄂尔多斯 通辽 满洲里
0021 辽宁省 沈阳 大连 鞍山 本溪 朝阳 丹东 抚顺 阜新 葫芦岛 锦州 辽阳 盘锦 铁岭 营口
0022 吉林省 长春 白城 白山 吉林 辽源 四平 松原 通化 延边+州
0023 黑龙江省 哈尔滨 大庆 大兴安岭+地区 鹤岗 黑河 鸡西 佳木斯 牡丹江 七台河 齐齐哈尔 双鸭山 绥化 伊春
0031 上海市 0:上海市+
0032 江苏省 南京 常州 淮安 连云港 南通 苏州 宿迁 泰州 无锡 徐州 盐城 扬州 镇江 胥浦+镇 昆山
0033 浙江省 杭州 宁波 湖州 嘉兴 金华 绍兴 台州 温州 舟山 衢州 丽水
0034 安徽省 合肥 安庆 蚌埠 巢湖 池州 滁州 阜阳 淮北 淮南 黄山 六安 马鞍山 14:铜陵 芜湖 宣城 亳州 宿州
0035 福建省 福州 厦门 龙岩 南平 宁德 莆田 泉州 三明 漳州
0036 江西省 南昌 抚州 赣州 吉安 景德镇 九江 萍乡 上饶 新余 宜春 鹰潭
0037 山东省 济南 青岛 滨州 德州 东营 菏泽 济宁 莱芜 聊城 临沂 日照 泰安 威海 潍坊 烟台 枣庄 淄博
0041 河南省 郑州 安阳 焦作 鹤壁 开封 洛阳 南阳 平顶山 三门峡 商丘 新乡 信阳 许昌 周口 驻马店 漯河 濮阳 济源
0042 湖北省 武汉 鄂州 恩施+州 黄冈 黄石 荆门 荆州 十堰 随州 咸宁 襄樊 孝感 神农架+林区 天门 宜昌 三峡 潜江 仙桃
0043 湖南省 长沙 常德 郴州 衡阳 怀化 娄底 邵阳 湘潭 湘西+州 益阳 永州 岳阳 张家界 株洲 31:吉首
0044 广东省 广州 深圳 潮州 东莞 佛山 惠州 江门 揭阳 茂名 梅州 清远 汕头 汕尾 韶关 阳江 云浮 湛江 肇庆 中山 河源 珠海
0045 广西壮族自治区 南宁 百色 北海 桂林 河池 柳州 梧州 玉林 崇左 防城港 贵港 贺州 来宾 钦州
0046 海南省 海口 三亚 白沙+黎族自治县 保亭+黎族苗族自治县 昌江+黎族自治县 澄迈+县 儋州 定安+县 东方 乐东+黎族自治县 临高+县 陵水+黎族自治县 琼海 琼中+黎族苗族自治县 屯昌+县 万宁 文昌 五指山 洋浦+经济开发区
0050 重庆市 0:重庆市+
0051 四川省 成都 巴中 达州 德阳 广安 广元 乐山 凉山+彝族自治州 眉山 绵阳 南充 内江 攀枝花 遂宁 雅安 宜宾 自贡 泸州 阿坝+藏族羌族自治州 甘孜+藏族自治州 资阳
0052 贵州省 贵阳 安顺 毕节 六盘水 铜仁 遵义 黔东南+苗族侗族自治州 黔南+布依族苗族自治州 黔西南+布依族苗族自治州
0053 云南省 昆明 西双版纳+傣族自治州 保山 楚雄+彝族自治州 大理+白族自治州 德宏+傣族景颇族自治州 红河+哈尼族彝族自治州 丽江 临沧 怒江+傈僳族自治州 曲靖 思茅 文山+壮族苗族自治州 玉溪 昭通 中甸+县 迪庆州=迪庆藏族自治州
0054 西藏自治区 拉萨 阿里+地区 昌都 林芝 那曲 日喀则 山南 24:樟木口岸+
0061 陕西省 西安 安康 宝鸡 汉中 商洛 铜川 渭南 咸阳 延安 榆林
0062 甘肃省 兰州 白银 定西 东风 合作 嘉峪关 金昌 酒泉 矿区+ 临夏+回族自治州 陇南 平凉 庆阳 天水 武威 张掖 甘南州=甘南藏族自治州
0063 青海省 西宁 海东 22:海北+藏族自治州 黄南+藏族自治州 25:海南+藏族自治州 果洛+藏族自治州 玉树+藏族自治州 海西+蒙古族藏族自治州
0064 宁夏回族自治区 银川 中卫 固原 石嘴山 吴忠
0065 新疆维吾尔自治区 乌鲁木齐 阿克苏+地区 阿勒泰+地区 巴州=巴音郭楞蒙古自治州 博州=博尔塔拉蒙古自治州 昌吉+回族自治州 哈密 和田+地区 喀什+地区 克拉玛依 马兰 石河子 塔城+地区 吐鲁番 伊犁+哈萨克自治州 克州=克孜勒苏柯尔克孜自治州 阿拉尔 五家渠
2003 台湾省 3:台湾省+
2001 香港特别行政区 香港特别行政区+
2002 澳门特别行政区 2:澳门特别行政区+`

interface Place {
  value: string
  title: string
  short: string
}

export const bankRegions: (Place & { cities: Place[] })[] = table
  .trim()
  .split('\n')
  .map((line) => {
    const [value = '', title = '', ...cities] = line.split(' ')
    const region = value.startsWith('00') ? value.slice(2) : '99'
    let last = 0
    return {
      value,
      title,
      short: title,
      cities: cities.map((city) => {
        const [, number, short = '', form, rest = ''] = /^(?:(\d+):)?([^+=]+)([+=])?(.*)$/.exec(city) ?? []
        last = number ? Number(number) : last + 1
        return {
          value: region + String(last).padStart(2, '0'),
          title: form === '=' ? rest : short + (form ? rest : '市'),
          short,
        }
      }),
    }
  })

/** Finds a place by the names that servers store. */
export function bankRegionOf(province: string, city: string): BankRegion | undefined {
  const top = bankRegions.find(({ title }) => title === province)
  const place = top?.cities.find(({ title, short }) => city === title || city === short)
  return (
    place && [
      { name: province, id: top!.value },
      { name: city, id: place.value },
    ]
  )
}
