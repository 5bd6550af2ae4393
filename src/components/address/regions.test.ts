import { expect, it } from 'vitest'
import { regions } from '../../../backend/records/regions'
import { regionText } from '@/common/places/regionText'
import { addressRegion, findRegion, regionTree } from './regions'

const tree = regionTree(regions)

it.each([
  // The official list has no city under a municipality.
  ['北京市', '市辖区', '朝阳区', '北京市', '北京市朝阳区'],
  ['重庆市', '县', '城口县', '重庆市', '重庆市城口县'],
  ['浙江省', '杭州市', '余杭区', '杭州市', '浙江省杭州市余杭区'],
  ['广东省', '东莞市', '', '东莞市', '广东省东莞市'],
  [
    '新疆维吾尔自治区',
    '自治区直辖县级行政区划',
    '石河子市',
    '自治区直辖县级行政区划',
    '新疆维吾尔自治区石河子市',
  ],
  // Two cities of this province have a county of the same name.
  ['江苏省', '南京市', '鼓楼区', '南京市', '江苏省南京市鼓楼区'],
  ['江苏省', '徐州市', '鼓楼区', '徐州市', '江苏省徐州市鼓楼区'],
])('converts %s, %s, %s to an address and back', (province, city, county, keptCity, text) => {
  const path = findRegion(tree, { province, city, county })
  expect(path?.map((region) => region?.text)).toEqual([province, city, county].filter(Boolean))
  const kept = path && addressRegion(path)
  expect(kept).toEqual({ province, city: keptCity, county })
  expect(kept && regionText(kept)).toBe(text)
  expect(kept && findRegion(tree, kept)).toEqual(path)
})

it('formats a region without a county', () =>
  expect(regionText({ province: '广东省', city: '东莞市' })).toBe('广东省东莞市'))
