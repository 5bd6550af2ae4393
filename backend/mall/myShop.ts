/*
 * Shows owners their shop and lets them change its logo, phone and address. Changing the phone
 * takes several calls: checkSmsCode records each number the user has proved, and updateShopInfo
 * then looks for them there. The shop is found through the signed-in user, and changes are written
 * directly to the shared record.
 */
import type { MyShop, ShopAddressChange } from '../../src/common/api/myShop'
import { openPaths } from '../../src/common/api/openPaths'
import type { Shop } from '../records/catalogue/shops'
import type { User } from '../records/users'
import { form, mall, mall2, ok, once, refuse, signedIn } from '../servers'

/** A shop as its owner sees and changes it. Shoppers see the same record. */

function myShop(shop: Shop, isSigned: boolean): MyShop {
  const { id, name, logo, phone, street, province, city, county, realName, idCardNumber, documents } = shop
  // Hours such as "09:00-21:00" are split into start and end. Without a dash the end is empty.
  const [businessStartTime = '', businessEndTime = ''] = shop.hours.split('-')
  // otherQualification is taken out so that the spread below does not send it under this name; it
  // goes out as other_qualification instead.
  const { otherQualification, ...pictures } = documents
  return {
    id,
    ownShopId: id,
    businessCheckState: shop.state,
    denyBecause: shop.refusal,
    status: shop.disabled ? 0 : 1,
    storeType: shop.storeType,
    storeStatus: shop.storeType === 2 ? 1 : null,
    isDisplay: shop.storeType === 3 ? 1 : null,
    franchiseSigned: isSigned ? 1 : 0,
    omryShopType: shop.catering ? 4 : 0,
    omry_shop_type: shop.catering ? 4 : 0,
    shopBusinessReflections: shop.businesses.map(({ id: businessId, name: businessName, groupId }) => ({
      businessId,
      businessName,
      businessType: groupId,
    })),
    companyName: name,
    company_name: name,
    corporateName: shop.companyName,
    computerImageUrl: logo,
    logo_url: logo,
    shopPhone: phone,
    phone,
    province,
    city,
    country: county,
    otherAddress: street,
    other_address: street,
    wxCode: shop.weChat,
    realName,
    real_name: realName,
    idCardNumber,
    id_card_number: idCardNumber,
    businessStartTime,
    businessEndTime,
    ...pictures,
    business_image_url: documents.businessImageUrl,
    id_card_front_image_url: documents.idCardFrontImageUrl,
    id_card_back_image_url: documents.idCardBackImageUrl,
    id_card_hand_image_url: documents.idCardHandImageUrl,
    other_qualification: otherQualification ?? '',
  }
}

mall2.post(openPaths.myShop.queryMyShop, signedIn, (c) => {
  const { shops, shopReviews } = c.var.world
  const shop = shops.ofOwner(c.var.user.userId)
  // A user without a shop gets a successful answer without a shop, not a refusal.
  return ok(c, shop && myShop(shop, Boolean(shopReviews.agreement.of(shop.id))))
})

/** Phone numbers that users have just verified. */
const proved = new WeakMap<User, Set<string>>()
/**
 * Eleven digits, the first a 1 and the second from 3 to 9. Other numbers, such as landlines,
 * cannot prove themselves by SMS.
 */
const isMobile = (phone: string) => /^1[3-9]\d{9}$/.test(phone)

mall2.post(openPaths.myShop.checkSmsCode, signedIn, once, (c) => {
  const { user, world } = c.var
  const { phone = '', password: code } = form(c)
  const complaint = world.smsCodes.complaint(phone, code)
  if (complaint) return refuse(c, complaint)
  // Spent only after the code was found correct, so a mistyped code does not use it up.
  world.smsCodes.spend(phone)
  // Adds to the earlier numbers instead of replacing them, because a change of phone can need both
  // the old and the new one proved.
  proved.set(user, new Set([...(proved.get(user) ?? []), phone]))
  return ok(c)
})

mall.post(openPaths.myShop.updateShopInfo, signedIn, (c) => {
  const { user, world } = c.var
  const { id, computerImageUrl, phone, ...address } = form<
    { id: string; computerImageUrl: string; phone: string } & ShopAddressChange
  >(c)
  const shop = world.shops.ofOwner(user.userId)
  if (!shop || shop.id !== id) return refuse(c, '店铺不存在')
  // A missing or unchanged phone skips the proof, so the logo or address can be saved alone.
  if (phone && phone !== shop.phone) {
    if (!isMobile(phone)) return refuse(c, '请输入正确的手机号码')
    // Replacing a mobile number needs proof of both numbers. If the shop's present number is a
    // landline, it is exempt and the new mobile number is enough.
    if (![shop.phone, phone].every((each) => !isMobile(each) || proved.get(user)?.has(each)))
      return refuse(c, '请先验证手机号码')
    // The proofs are used up, so the next change of phone needs new codes.
    proved.delete(user)
    shop.phone = phone
  }
  // A missing otherAddress means the address stays. If it is sent, the whole address is replaced,
  // and a county or coordinates left out become empty so that old ones do not remain beside a new
  // street.
  if (address.otherAddress !== undefined) {
    const { otherAddress, province, city, country = '', longitude = '', latitude = '' } = address
    if (!otherAddress.trim() || !province || !city) return refuse(c, '请填写完整的店铺地址')
    Object.assign(shop, { street: otherAddress, province, city, county: country, longitude, latitude })
  }
  if (computerImageUrl) shop.logo = computerImageUrl
  return ok(c, null, '修改成功')
})
