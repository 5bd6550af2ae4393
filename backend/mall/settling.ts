import type { BusinessApplication, BusinessGroup } from '../../src/common/api/settling'
import { shopStates } from '../../src/common/reviews'
import { sellsFood } from '../../src/common/sellsFood'
import { validationRules } from '../../src/common/validationRules'
import { id, optional, text, unused } from '../accepts'
import { businesses, businessGroups } from '../records/businesses'
import type { Shop } from '../records/catalogue/shops'
import { type Call, form, json, mall, ok, refuse, signedIn } from '../servers'

/** Applications for a new shop, reviewed by the mall. */

mall.post('/api/shopBusiness/list', json, (c) => {
  const forMeals = Number(form(c).shopType) === 1
  const groups = businessGroups.filter(({ servesMeals }) => servesMeals === forMeals)
  return ok(
    c,
    groups.map((group): BusinessGroup => ({
      id: group.id,
      childName: group.name,
      childBusiness: group.businesses.map(({ id, name, groupId }) => ({
        id,
        childName: name,
        pid: groupId,
      })),
    })),
  )
})

/** Shop names are unique. A cancelled shop releases its name. */
const isTaken = (c: Call, name: string) =>
  c.var.world.shops.all.some(
    (shop) => shop.name === name && shop.ownerId !== c.var.user.userId && shop.state !== shopStates.cancelled,
  )

mall.post('/api/common/shop/checkShopName', signedIn, (c) =>
  isTaken(c, form(c).shopName?.trim() ?? '') ? refuse(c, '店铺名称已存在') : ok(c),
)

type Sent = Partial<Record<keyof BusinessApplication | 'agreeImage', string>>

function complaint(c: Call, sent: Sent) {
  const { companyName = '', phone = '', idCardNumber = '', agreeImage = '' } = sent
  const ids = sent.shopBusinessIds?.split(',').filter(Boolean) ?? []
  const chosen = businesses.filter(({ id }) => ids.includes(id))
  const servesMeals = sent.omryShopType === '4'
  const isMissing = (...fields: (keyof Sent)[]) => fields.some((field) => !sent[field]?.trim())

  if (!c.var.world.corporateCards.of(c.var.user)) return '请先绑定银行卡'
  if (!companyName.trim() || companyName.length > 16) return '请填写店铺名称'
  if (isTaken(c, companyName)) return '店铺名称已存在'
  if (!validationRules.tel.test(phone)) return '请填写正确的手机号码'
  if (isMissing('province', 'city', 'otherAddress')) return '请填写完整的店铺地址'
  if (isMissing('realName', 'corporateName')) return '请填写法人姓名和公司名称'
  if (!validationRules.identity.test(idCardNumber)) return '请填写正确的身份证件号码'
  if (isMissing('businessImageUrl', 'idCardFrontImageUrl', 'idCardBackImageUrl', 'idCardHandImageUrl'))
    return '请上传营业执照和法人证件照'
  if (!chosen.length || chosen.length !== ids.length || ids.length > 5) return '请选择类目'
  if (new Set(chosen.map(({ groupId }) => groupId)).size > 1) return '只能选择同一类型下的类目'
  if (sellsFood(ids) && isMissing('foodBusinessLicenseUrl', 'foodProductionLicenseUrl', 'productReportUrl'))
    return '请上传食品类目所需的资质'
  if (
    servesMeals &&
    isMissing('foodBusinessLicenseUrl', 'healthCertificate', 'businessStartTime', 'businessEndTime')
  )
    return '请上传餐饮店所需的资质并选择营业时间'
  return c.var.world.uploads.has(agreeImage.split('/').at(-1)!) ? undefined : '请签署商家用户服务协议'
}

function shopDataOf(sent: Sent): Partial<Shop> {
  const text = (field: keyof Sent) => sent[field]?.trim() ?? ''
  const ids = text('shopBusinessIds').split(',')
  const servesMeals = sent.omryShopType === '4'
  return {
    catering: servesMeals,
    businesses: businesses.filter(({ id }) => ids.includes(id)),
    name: text('companyName'),
    phone: text('phone'),
    province: text('province'),
    city: text('city'),
    county: text('country'),
    street: text('otherAddress'),
    companyName: text('corporateName'),
    realName: text('realName'),
    idCardNumber: text('idCardNumber'),
    weChat: text('wxCode'),
    documents: {
      businessImageUrl: text('businessImageUrl'),
      idCardFrontImageUrl: text('idCardFrontImageUrl'),
      idCardBackImageUrl: text('idCardBackImageUrl'),
      idCardHandImageUrl: text('idCardHandImageUrl'),
      foodBusinessLicenseUrl: text('foodBusinessLicenseUrl'),
      foodProductionLicenseUrl: text('foodProductionLicenseUrl'),
      productReportUrl: text('productReportUrl'),
      healthCertificate: text('healthCertificate'),
      otherQualification: text('otherQualification'),
    },
    ...(text('computerImageUrl') && { logo: text('computerImageUrl') }),
    ...(servesMeals && { hours: `${text('businessStartTime')}-${text('businessEndTime')}` }),
    // Without a new place, the stored coordinates are kept.
    ...(text('longitude') && { longitude: text('longitude'), latitude: text('latitude') }),
  }
}

const applicationFields = unused({
  userId: id,
  address: text,
  county: text,
  provinceCode: optional(text),
  cityCode: optional(text),
  countryCode: optional(text),
  businessStartTime: text,
  businessEndTime: text,
})
mall.post('/api/common/shop/insertOrUpdateBusinessApplication', signedIn, applicationFields, (c) => {
  const { world, user } = c.var
  const sent = form(c) as Sent
  const previous = world.shops.ofOwner(user.userId)
  if (previous?.state === shopStates.inReview) return refuse(c, '您的申请正在审核中，请勿重复提交')
  if (previous && previous.state !== shopStates.refused && previous.state !== shopStates.cancelled)
    return refuse(c, '您已有店铺')
  if (sent.id && sent.id !== previous?.id) return refuse(c, '申请不存在')
  const wrong = complaint(c, sent)
  if (wrong) return refuse(c, wrong)
  if (sent.id && previous)
    Object.assign(previous, shopDataOf(sent), { state: shopStates.inReview, refusal: '' })
  else world.shops.add(user.userId, shopDataOf(sent))
  return ok(c, null, '提交成功，请等待审核')
})
