import type { AddressForm, OrderAddress } from '../../src/common/api/address'
import { openPaths } from '../../src/common/api/openPaths'
import { id, optional, text, unused } from '../accepts'
import type { AddressFields } from '../records/addresses'
import { redirect } from '../records/order'
import { regions } from '../records/regions'
import { form, json, listPage, mall, mall2, ok, ownUser, once, refuse, signedIn } from '../servers'

mall.post('/api/common/address/getAddress', json, (c) => ok(c, { areaData: regions }))

mall2.post(openPaths.addresses.listUserAddresses, signedIn, ownUser('userId'), (c) => {
  const { nameOrPhone = '', pageNum, pageSize } = form(c)
  const found = c.var.world.addresses
    .of(c.var.user.userId)
    .filter(({ name, phone }) => name.includes(nameOrPhone) || phone.includes(nameOrPhone))
  const { list, hasNextPage } = listPage(found, pageNum, pageSize)
  return ok(c, { list, isLastPage: !hasNextPage })
})

mall2.post(openPaths.addresses.queryDefaultAddress, signedIn, (c) =>
  ok(c, c.var.world.addresses.of(c.var.user.userId)[0]),
)

/** Reads the fields of a form; undefined when one is missing. */
function fieldsOf(sent: Partial<Record<keyof AddressForm, string>>): AddressFields | undefined {
  const { name, phone, province, city, county = '', detailed, isDefault } = sent
  if (!name || !phone || !province || !city || !detailed) return undefined
  return { name, phone, province, city, county, detailed, is_default: isDefault === '1' }
}

mall.post(openPaths.addresses.addUserAddress, signedIn, unused({ address: text }), once, (c) => {
  const fields = fieldsOf(form(c))
  if (!fields) return refuse(c, '请填写完整的收货信息')
  c.var.world.addresses.add(c.var.user.userId, fields)
  return ok(c, null, '新增成功')
})

mall.post(
  openPaths.addresses.saveUserAddress,
  signedIn,
  unused({ userId: optional(id), address: optional(text) }),
  (c) => {
    const { addresses } = c.var.world
    const address = addresses.find(c.var.user.userId, form(c).id ?? '')
    if (!address) return refuse(c, '该地址已被删除')
    const fields = fieldsOf(form(c))
    if (!fields) return refuse(c, '请填写完整的收货信息')
    addresses.change(address, fields)
    return ok(c, null, '修改成功')
  },
)

mall.post(openPaths.addresses.deleteUserAddress, signedIn, (c) => {
  c.var.world.addresses.remove(c.var.user.userId, [form(c).id ?? ''])
  return ok(c, null, '删除成功')
})

mall.post('/api/mobile/user-address/batch-delete', json, signedIn, (c) => {
  const { ids = [] } = form<{ ids: string[] }>(c)
  c.var.world.addresses.remove(c.var.user.userId, ids)
  return ok(c, null, '删除成功')
})

mall2.post(openPaths.addresses.changeOrderAddress, signedIn, (c) => {
  const sent = form<OrderAddress & { orderId: string }>(c)
  const { orderId, province = '', city = '', county = '', detailed = '' } = sent
  const { consigneeName = '', consigneePhone = '' } = sent
  const found = c.var.world.orders.ofShop(orderId)
  if (found?.order.buyer !== c.var.user) return refuse(c, '订单不存在')
  const address = { province, city, county, detailed, consigneeName, consigneePhone }
  if (!redirect(found.order, found.shop, address)) return refuse(c, '订单已发货，不能修改地址')
  return ok(c, null, province + city + county + detailed)
})
