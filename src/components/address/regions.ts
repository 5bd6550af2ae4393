import type { City, Province, Region } from '@/common/api/address'
import { isCityPlaceholder } from '@/common/places/regionText'

/** A region in the format of the pickers. */
export interface RegionNode {
  text: string
  value: string
  children?: RegionNode[]
}

/** A province, one of its cities, and one of the city's counties if it has any. */
export type RegionPath = [province: RegionNode, city: RegionNode, county?: RegionNode]

export const regionTree = (provinces: Province[]): RegionNode[] =>
  provinces.map(({ province, provinceId, cityMap }) => ({
    text: province,
    value: provinceId,
    // A province without cities is its own city.
    children: (cityMap?.length ? cityMap : [{ city: province, cityId: provinceId }]).map(
      ({ city, cityId, areaMap }: City) => ({
        text: city,
        value: cityId,
        // With an empty list, the picker would wait for a choice that cannot be made.
        children: areaMap?.length
          ? areaMap.map(({ area, areaId }) => ({ text: area, value: areaId }))
          : undefined,
      }),
    ),
  }))

/** Finds a region by name. Several cities of a province may have a county of the same name: the city decides. */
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

/** Returns the region with the names of the official list, the format used for shops. */
export const officialRegion = ([province, city, county]: RegionPath): Region => ({
  province: province.text,
  city: city.text,
  county: county?.text ?? '',
})

/** Returns the region in the format of buyers' addresses, where a municipality is its own city. */
export function addressRegion(path: RegionPath): Region {
  const region = officialRegion(path)
  return isCityPlaceholder(region.city) ? { ...region, city: region.province } : region
}
