import type { AddressRecord, OrderAddress } from '../../src/common/api/address'

export type AddressFields = Omit<AddressRecord, 'id' | 'user_id' | 'payStatus'>

/** The address books of all users. A book that is not empty has exactly one default address, which comes first. */
export function createAddresses(seeds: Record<string, string[]>) {
  let all: AddressRecord[] = []
  let lastId = 300

  const of = (userId: string) =>
    all
      .filter((address) => address.user_id === userId)
      .sort((a, b) => Number(b.is_default) - Number(a.is_default) || Number(b.id) - Number(a.id))

  function makeDefault(chosen: AddressRecord | undefined) {
    for (const address of of(chosen?.user_id ?? '')) address.is_default = address === chosen
  }

  function add(userId: string, fields: AddressFields) {
    const address = { ...fields, id: String(++lastId), user_id: userId }
    all.push(address)
    if (fields.is_default || of(userId).length === 1) makeDefault(address)
    return address
  }

  const find = (userId: string, id: string) => of(userId).find((address) => address.id === id)

  for (const [userId, lines] of Object.entries(seeds)) {
    for (const line of [...lines].reverse()) {
      const [name = '', phone = '', province = '', city = '', county = '', detailed = ''] = line.split(' ')
      add(userId, { name, phone, province, city, county, detailed, is_default: true })
    }
  }

  return {
    of,
    /** The user's default address. */
    homeOf: (userId: string) => ordered(of(userId)[0]),
    add,
    find,
    /** One of a user's addresses, in the form that orders need. */
    named: (userId: string, id: string) => ordered(find(userId, id)),
    /** Another address can become the default; the default itself cannot simply be unset. */
    change(address: AddressRecord, { is_default, ...fields }: AddressFields) {
      Object.assign(address, fields)
      if (is_default) makeDefault(address)
    },
    remove(userId: string, ids: string[]) {
      all = all.filter((address) => address.user_id !== userId || !ids.includes(address.id))
      makeDefault(of(userId)[0])
    },
  }
}

/** Converts an address to the form that orders need. */
function ordered(address: AddressRecord | undefined): OrderAddress | undefined {
  if (!address) return undefined
  const { name, phone, province, city, county, detailed } = address
  return { consigneeName: name, consigneePhone: phone, province, city, county, detailed }
}

/** By user id, one address per line: name, phone, province, city, county, street. The first one is the default. */
export const addressBooks = {
  1001: [
    '林小满 13800000001 浙江省 杭州市 西湖区 留下街道云栖路88号桂语小筑7幢2单元1203室',
    '林小满 13800000001 浙江省 杭州市 滨江区 长河街道江虹路1786号星海创意园3号楼B座18层Tavix设计中心（前台代收，周末不上班请改送家里）',
    '林小禾 13900000127 上海市 上海市 杨浦区 政学路66号大学生公寓5号楼412寝室',
    '林建国 13700000358 四川省 凉山彝族自治州 西昌市 海南街道邛海东路21号',
    '阿依古丽·买买提 13600000912 新疆维吾尔自治区 巴音郭楞蒙古自治州 和静县 巴音布鲁克镇草原路3号天鹅湖客栈',
  ],
  1002: [
    '周大山 13800000002 陕西省 延安市 洛川县 旧县镇果园路9号大山鲜果行',
    '周大山 13800000002 陕西省 西安市 雁塔区 小寨东路196号汇城公寓2栋906室',
  ],
  1003: ['苏晚晴 13800000003 浙江省 杭州市 上城区 湖滨路12号一楼Tavix加盟店'],
  1004: ['陈启明 13800000004 广东省 深圳市 南山区 粤海街道科苑南路2666号华润公寓31楼C室'],
  1006: ['何丰收 13800000006 宁夏回族自治区 银川市 金凤区 丰盈路2号产地直供馆'],
}
