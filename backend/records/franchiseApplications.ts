/*
 * Generates 126 invented applicants from the row index alone, so each call returns the same list.
 */
import type { AttractInvestApplication } from '../../src/common/api/recruitment'

export type FranchiseApplication = Pick<
  AttractInvestApplication,
  'userName' | 'phone' | 'province' | 'city' | 'area'
>

const names =
  '李想 王小川 赵一鸣 陈静 刘洋 孙悦然 周鑫 吴佳怡 郑凯 冯雨桐 蒋文 沈思远 韩梅 杨帆 朱晓彤 秦朗 许诺 何欢 吕青山 施语'
const places = [
  '浙江省 杭州市 西湖区',
  '江苏省 南京市 秦淮区',
  '四川省 成都市 武侯区',
  '广东省 深圳市 南山区',
  '北京市 北京市 朝阳区',
  '内蒙古自治区 呼和浩特市 新城区',
  '湖北省 武汉市 江汉区',
]

/** Applicants for franchise stores, newest first. */
export const franchiseApplications = () =>
  Array.from({ length: 126 }, (_, index): FranchiseApplication => {
    // Steps of 3 through seven places visit all of them before repeating: 0, 3, 6, 2, 5, 1, 4.
    const [province = '', city = '', area = ''] = (places[(index * 3) % places.length] ?? '').split(' ')
    const userName = names.split(' ')[index % 20] ?? ''
    // The largest index, 125, gives 19567875, so the number keeps eight digits after the prefix.
    return { userName, phone: `139${String(10_000_000 + index * 76_543)}`, province, city, area }
  })
