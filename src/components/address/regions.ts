import type { Province, Region } from '@/common/api/address'
import { isCityPlaceholder } from '@/common/places/regionText'

/** A region as pickers take it. */
export interface RegionNode {
  text: string
  value: string
  children?: RegionNode[]
}

/** A province, one of its cities, and one of that city's counties, if it has any. */
export type RegionPath = [province: RegionNode, city: RegionNode, county?: RegionNode]

export const regionTree = (provinces: Province[]): RegionNode[] =>
  provinces.map(({ province, provinceId, cityMap }) => ({
    text: province,
    value: provinceId,
    children: cityMap.map(({ city, cityId, areaMap }) => ({
      text: city,
      value: cityId,
      // The picker would wait for a choice from an empty list.
      children: areaMap?.length
        ? areaMap.map(({ area, areaId }) => ({ text: area, value: areaId }))
        : undefined,
    })),
  }))

/** Finds a region by its names. Several cities of a province may have a county of one name: the city decides. */
export function findRegion(tree: RegionNode[], { province, city, county }: Region) {
  const found = tree
    .filter(({ text }) => text === province)
    .flatMap((top) => (top.children ?? []).map((middle) => [top, middle] as const))
    .flatMap(([top, middle]): RegionPath[] =>
      middle.children ? middle.children.map((leaf) => [top, middle, leaf]) : [[top, middle]],
    )
    .filter(([, middle, leaf]) => (leaf ? leaf.text === county : middle.text === city))
  return found.find(([, middle]) => middle.text === city) ?? found[0]
}

/** The region as the official list names it, which is how shops send it. */
export const officialRegion = ([province, city, county]: RegionPath): Region => ({
  province: province.text,
  city: city.text,
  county: county?.text ?? '',
})

/** The region as addresses of buyers name it: a municipality is its own city. */
export function addressRegion(path: RegionPath): Region {
  const region = officialRegion(path)
  return isCityPlaceholder(region.city) ? { ...region, city: region.province } : region
}
