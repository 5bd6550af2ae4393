import type { Province, Region } from '@/common/api/address'

/** A region as pickers take it. */
export interface RegionNode {
  text: string
  value: string
  children?: RegionNode[]
}

/** A province, one of its cities, and one of that city's counties. */
export type RegionPath = [province: RegionNode, city: RegionNode, county: RegionNode]

export const regionTree = (provinces: Province[]): RegionNode[] =>
  provinces.map(({ province, provinceId, cityMap }) => ({
    text: province,
    value: provinceId,
    children: cityMap.map(({ city, cityId, areaMap }) => ({
      text: city,
      value: cityId,
      children: areaMap.map(({ area, areaId }) => ({ text: area, value: areaId })),
    })),
  }))

/** Finds a region by its names. Several cities of a province may have a county of one name: the city decides. */
export function findRegion(tree: RegionNode[], { province, city, county }: Region) {
  const found = tree
    .filter(({ text }) => text === province)
    .flatMap((top) => (top.children ?? []).map((middle) => [top, middle] as const))
    .flatMap(([top, middle]) => (middle.children ?? []).map((leaf): RegionPath => [top, middle, leaf]))
    .filter(([, , leaf]) => leaf.text === county)
  return found.find(([, middle]) => middle.text === city) ?? found[0]
}

/** The names that an address keeps. Under a municipality the city is no name: the province stands for it. */
export function addressRegion([province, city, county]: RegionPath): Region {
  const named = city.text !== '县' && city.text !== '市辖区'
  return { province: province.text, city: named ? city.text : province.text, county: county.text }
}
