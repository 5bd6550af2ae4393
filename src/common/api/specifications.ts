import type { ListPage, Paging } from '../reply'
import { mall, mall2, mallOnce, msgFirst, withLoading } from './endpoint'

export interface ShopSpecification {
  id: string
  specName: string
  /** The names of its values, joined by commas. */
  spec_value_name: string
}

export interface StoredValue {
  spec_value_id: string
  spec_value_name: string
}

/** Specifications stored by a shop, for reuse in its goods. */
export const specificationsApi = {
  selectProductSpec: mall2<ListPage<ShopSpecification>, Paging & { shopId: string; specName: string }>(
    '/api/productSpec/selectProductSpec',
  ),
  /** All specifications of the shop, for the form that publishes goods. */
  queryProductSpecParent: mall2<{ id: string; spec_name: string }[], { shopId: string }>(
    '/api/productSpec/queryProductSpecParent',
  ),
  queryProductSpecSubclass: mall<StoredValue[] | null, { parentIdId: string }>(
    '/api/productSpec/queryProductSpecSubclass',
  ),
  addProductSpec: mallOnce<null, { shopId: string; specName: string; specValueName: string }>(
    '/api/productSpec/addProductSpec',
    { ...withLoading, ...msgFirst },
  ),
  updateProductSpec: mall<null, { specId: string; specName: string; specValueName: string }>(
    '/api/productSpec/updateProductSpec',
    { ...withLoading, ...msgFirst },
  ),
  deleteProductSpecValueName: mall<null, { specValueNameId: string }>(
    '/api/productSpec/deleteProductSpecValueName',
    { ...withLoading, ...msgFirst },
  ),
  deleteProductSpec: mall<null, { id: string }>('/api/productSpec/deleteProductSpec', withLoading),
}
