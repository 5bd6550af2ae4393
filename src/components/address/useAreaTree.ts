import { shallowReactive } from 'vue'
import { addressApi } from '@/common/api/address'
import { bindApi } from '@/common/api/endpoint'
import { dataOf } from '@/common/reply'
import { useApp, type Services } from '@/common/services'
import { regionTree, type RegionNode } from './regions'

/** Shared by all pages: the tree is large and does not change while the app runs. */
const areaTrees = new WeakMap<Services['$store'], ReturnType<typeof createAreaTree>>()

function createAreaTree(services: Services) {
  const { getAddress } = bindApi(addressApi, services)
  const areas = shallowReactive({
    tree: [] as RegionNode[],
    loading: false,
    failed: false,
    async load() {
      areas.loading = true
      areas.failed = false
      const country = await dataOf(getAddress())
      areas.tree = regionTree(country?.areaData ?? [])
      areas.failed = !areas.tree.length
      areas.loading = false
    },
  })
  return areas
}

/** The provinces, cities and counties of the country, loaded from the server. */
export function useAreaTree() {
  const services = useApp()
  const areas = areaTrees.get(services.$store) ?? createAreaTree(services)
  areaTrees.set(services.$store, areas)
  if (!areas.tree.length && !areas.loading) void areas.load()
  return areas
}
