import { shallowReactive } from 'vue'
import { addressApi } from '@/common/api/address'
import { bindApi } from '@/common/api/endpoint'
import { dataOf } from '@/common/reply'
import { useApp, type Services } from '@/common/services'
import { regionTree, type RegionNode } from './regions'

/** The tree is large and never changes while the app runs. */
const loaded = new WeakMap<Services, RegionNode[]>()

/** The country's provinces, cities and counties, from the server. */
export function useAreaTree() {
  const services = useApp()
  const { getAddress } = bindApi(addressApi, services)

  const areas = shallowReactive({
    tree: loaded.get(services) ?? [],
    failed: false,
    async load() {
      areas.failed = false
      const country = await dataOf(getAddress())
      areas.tree = regionTree(country?.areaData ?? [])
      areas.failed = !areas.tree.length
      if (!areas.failed) loaded.set(services, areas.tree)
    },
  })
  if (!areas.tree.length) void areas.load()
  return areas
}
