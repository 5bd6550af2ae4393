/*
 * Lists, adds and changes the delivery addresses of a market account. Each route gets the account
 * from `own` and passes its id to the shared address book. Form fields are turned into a record by
 * `fieldsOf` and must pass `isWhole` before anything is stored.
 */
import type { AddressFields, PromotionAddress } from '../../src/common/api/promotionAddresses'
import { accepts, encrypted, id, oneOf, phone, text } from '../accepts'
import { form, listPage, ok, refuse, type Call } from '../servers'
import { own } from './calls'
import { marketOf } from './marketOf'

/** Address books of the market, separate from those of the mall. */

const book = (c: Call) => marketOf(c.var.world).accounts.addresses

own('/api/address/selectUserAdd', (c, { id, name }) => {
  const { accounts, pageNum, pageSize } = form(c)
  // `own` compares account ids; the account name sent along is compared here.
  if (accounts !== name) return refuse(c, '无权查看该账号')
  const page = listPage(book(c).of(id), pageNum, pageSize)
  const list = page.list.map((address): PromotionAddress => ({
    id: address.id,
    accounts,
    user_name: address.name,
    phone: address.phone,
    province: address.province,
    city: address.city,
    county: address.county,
    detail_add: address.detailed,
    type: address.is_default ? 1 : 2,
  }))
  return ok(c, { ...page, list })
})

/**
 * `read` is applied to name and phone alone. A `type` other than 1 makes the address a non-default
 * one.
 */
function fieldsOf(c: Call, read = (text: string) => text) {
  const { userName = '', phone = '', province = '', city = '', county = '', detailAdd = '', type } = form(c)
  return {
    name: read(userName),
    phone: read(phone),
    province,
    city,
    county,
    detailed: detailAdd,
    is_default: Number(type) === 1,
  }
}
/**
 * The phone must have 11 digits, starting with 1 and then 3 to 9: 13800000005 passes, 12800000005
 * does not.
 */
const isWhole = ({ name, phone, province }: ReturnType<typeof fieldsOf>) =>
  Boolean(name && province) && /^1[3-9]\d{9}$/.test(phone)

const rules = { province: text, city: text, county: text, detailAdd: text, type: oneOf(1, 2) }
const newFields = accepts<AddressFields & { accounts: string }>({
  ...rules,
  accounts: text,
  userName: encrypted,
  phone: encrypted,
})
const changedFields = accepts<AddressFields & { id: string }>({ ...rules, id, userName: text, phone })

own('/api/address/addUserAdd', newFields, (c, { id }) => {
  // New addresses arrive with name and phone encrypted, changed ones in plain text, hence the
  // different rules and the missing `read` below.
  const fields = fieldsOf(c, c.var.cipher.open)
  if (!isWhole(fields)) return refuse(c, '收货信息有误，请重填')
  book(c).add(id, fields)
  return ok(c, null, '新增地址成功')
})

own('/api/address/updateUserAdd', changedFields, (c, { id }) => {
  // Here `id` is the account's id, which shadows the imported field rule; the address id comes
  // from the form.
  const address = book(c).find(id, String(form(c).id))
  const fields = fieldsOf(c)
  if (!address) return refuse(c, '地址不存在')
  if (!isWhole(fields)) return refuse(c, '收货信息有误，请重填')
  book(c).change(address, fields)
  return ok(c, null, '修改地址成功')
})
