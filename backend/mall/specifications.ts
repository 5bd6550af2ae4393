/*
 * Lets signed-in shop owners list, add, change and delete the specifications of their shop, each a
 * name with one or more values. The shop is found from the user through shopOf, not from a shopId
 * in the request, so ownSpecifications and ownOne reach that shop's records only. Adding and
 * changing both have to pass faultOf before world.specifications is touched.
 */
import type { ShopSpecification, StoredValue } from '../../src/common/api/specifications'
import { id, text, unused } from '../accepts'
import type { StoredSpecification } from '../records/specifications'
import { form, listPage, mall, mall2, ok, once, refuse, signedIn, type Call } from '../servers'

/** Specifications that a shop saves for its goods. */

const unknown = '规格不存在'
const shopOf = (c: Call) => c.var.world.shops.ofOwner(c.var.user.userId)
/**
 * Without a shop the id compared is undefined, so records that carry a shopId do not match and the
 * list is empty.
 */
const ownSpecifications = (c: Call) =>
  c.var.world.specifications.all.filter(({ shopId }) => shopId === shopOf(c)?.id)
const ownOne = (c: Call, id: string | undefined) => ownSpecifications(c).find((each) => each.id === id)

/**
 * Joins the values with commas, the form that adding and changing split again: 'S', 'M' and 'L'
 * become 'S,M,L'.
 */
const entry = ({ id, name, values }: StoredSpecification): ShopSpecification => ({
  id,
  specName: name,
  spec_value_name: values.map((value) => value.name).join(','),
})

mall2.post('/api/productSpec/selectProductSpec', signedIn, unused({ shopId: text }), (c) => {
  const { specName = '', pageNum, pageSize } = form(c)
  // The default '' is part of every name, so a request without specName lists everything.
  const found = ownSpecifications(c).filter(({ name }) => name.includes(specName))
  return ok(c, listPage(found.map(entry), pageNum, pageSize))
})

mall2.post('/api/productSpec/queryProductSpecParent', signedIn, unused({ shopId: id }), (c) =>
  ok(
    c,
    ownSpecifications(c).map(({ id, name }) => ({ id, spec_name: name })),
  ),
)

mall.post('/api/productSpec/queryProductSpecSubclass', signedIn, (c) => {
  const found = ownOne(c, form(c).parentIdId)
  if (!found) return refuse(c, unknown)
  return ok(
    c,
    found.values.map(({ id, name }): StoredValue => ({ spec_value_id: id, spec_value_name: name })),
  )
})

/** Validates a specification; `own` is the one being changed. */
function faultOf(c: Call, specName: string, names: string[], own?: StoredSpecification) {
  if (!specName.trim()) return '请填写规格名称'
  // Splitting '' gives one empty name, so a request without values stops here, as does 'S,,L' with
  // its gap.
  if (names.some((name) => !name.trim())) return '还有未填写的规格值！'
  // A Set drops repeats: 'S,M,S' leaves 2 of 3 names and is refused.
  if (new Set(names).size < names.length) return '规格值不能重复'
  // The one being changed is skipped by identity, so it can keep its name while its values change.
  // When adding, own is undefined and all names of the shop count.
  if (ownSpecifications(c).some((each) => each !== own && each.name === specName)) return '已存在该规格'
  return undefined
}

mall.post('/api/productSpec/addProductSpec', signedIn, unused({ shopId: id }), once, (c) => {
  const { specName = '', specValueName = '' } = form(c)
  const names = specValueName.split(',')
  const shop = shopOf(c)
  if (!shop) return refuse(c, '店铺不存在')
  const fault = faultOf(c, specName, names)
  if (fault) return refuse(c, fault)
  c.var.world.specifications.add(shop.id, specName, names)
  return ok(c, null, '新增成功')
})

mall.post('/api/productSpec/updateProductSpec', signedIn, (c) => {
  const { specId, specName = '', specValueName = '' } = form(c)
  const names = specValueName.split(',')
  const found = ownOne(c, specId)
  if (!found) return refuse(c, unknown)
  const fault = faultOf(c, specName, names, found)
  if (fault) return refuse(c, fault)
  c.var.world.specifications.change(found, specName, names)
  return ok(c, null, '修改成功')
})

mall.post('/api/productSpec/deleteProductSpecValueName', signedIn, (c) => {
  const id = form(c).specValueNameId
  // The request names only the value, so its specification is found by searching the values of the
  // user's own ones.
  const found = ownSpecifications(c).find(({ values }) => values.some((value) => value.id === id))
  if (!found) return refuse(c, '规格值不存在')
  // Keeps the rule that a specification has at least one value, which faultOf enforces when adding
  // and changing.
  if (found.values.length === 1) return refuse(c, '至少需要一个规格值')
  found.values = found.values.filter((value) => value.id !== id)
  return ok(c, null, '删除成功')
})

mall.post('/api/productSpec/deleteProductSpec', signedIn, (c) => {
  const found = ownOne(c, form(c).id)
  if (!found) return refuse(c, unknown)
  c.var.world.specifications.remove(found)
  return ok(c, null, '删除成功')
})
