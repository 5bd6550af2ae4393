import { expect, it } from 'vitest'
import { bankRegions } from './bankRegions'

const cities = bankRegions.flatMap(({ cities }) => cities)

it('contains every place of the banks', () => {
  expect(bankRegions).toHaveLength(34)
  expect(cities).toHaveLength(378)
  expect(new Set(cities.map(({ value }) => value)).size).toBe(378)
})

it.each([
  ['1100', '北京市', '北京市'],
  ['1301', '石家庄市', '石家庄'],
  ['3412', '马鞍山市', '马鞍山'],
  ['3414', '铜陵市', '铜陵'],
  ['4331', '吉首市', '吉首'],
  ['5424', '樟木口岸', '樟木口岸'],
  ['6323', '黄南藏族自治州', '黄南'],
  ['6328', '海西蒙古族藏族自治州', '海西'],
  ['6504', '巴音郭楞蒙古自治州', '巴州'],
  ['9903', '台湾省', '台湾省'],
])('knows %s as %s, or %s for short', (value, title, short) => {
  expect(cities).toContainEqual({ value, title, short })
})
