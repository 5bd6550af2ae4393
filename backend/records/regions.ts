import { areaList } from '@vant/area-data'
import type { Province } from '../../src/common/api/address'

/** Municipalities have no cities: the official list has "市辖区" instead. */
const municipalities = ['11', '12', '31', '50']
const cityName = (code: string, name: string) =>
  municipalities.includes(code.slice(0, 2)) && code.slice(2, 4) === '01' ? '市辖区' : name

/** Cities whose districts the official list does not name: 东莞, 中山, 儋州 and 嘉峪关. */
const withoutCounties = ['441900', '442000', '460400', '620200']

const below = (list: Record<string, string>, code: string, digits: number) =>
  Object.entries(list).filter(([each]) => each.startsWith(code.slice(0, digits)))

/** The country's provinces, cities and counties with their official codes. */
export const regions: Province[] = Object.entries(areaList.province_list).map(([provinceId, province]) => ({
  province,
  provinceId,
  cityMap: below(areaList.city_list, provinceId, 2).map(([cityId, city]) => ({
    city: cityName(cityId, city),
    cityId,
    areaMap: withoutCounties.includes(cityId)
      ? []
      : below(areaList.county_list, cityId, 4).map(([areaId, area]) => ({ area, areaId })),
  })),
}))
