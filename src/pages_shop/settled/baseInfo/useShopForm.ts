import type { Component } from 'vue'
import Shop from '~icons/ph/storefront-duotone'
import Licence from '~icons/ph/certificate-duotone'
import CardFront from '~icons/ph/identification-card-duotone'
import CardBack from '~icons/ph/bank-duotone'
import InHand from '~icons/ph/user-focus-duotone'
import Food from '~icons/ph/fork-knife-duotone'
import Production from '~icons/ph/factory-duotone'
import Report from '~icons/ph/clipboard-text-duotone'
import Health from '~icons/ph/first-aid-kit-duotone'
import type { Business, BusinessApplication } from '@/common/api/settling'
import { sellsFood } from '@/common/sellsFood'
import type { MyShop } from '@/common/api/myShop'
import { currentUser } from '@/common/signIn/user'
import { lengthOf } from '@/common/texts/text'
import { validationRules } from '@/common/validationRules'
import { usePictures } from '@/components/pictures/usePictures'
import { useDraft } from '@/components/useDraft'

/** Documents with one picture each. */
const documents = {
  computerImageUrl: ['门店图片', Shop],
  businessImageUrl: ['营业执照', Licence],
  idCardFrontImageUrl: ['身份证正面', CardFront],
  idCardBackImageUrl: ['身份证反面', CardBack],
  idCardHandImageUrl: ['手持身份证', InHand],
  foodBusinessLicenseUrl: ['食品经营许可证', Food],
  foodProductionLicenseUrl: ['食品生产许可证', Production],
  productReportUrl: ['产品检测报告', Report],
  healthCertificate: ['健康证', Health],
} satisfies Record<string, [name: string, sign: Component]>
type DocumentField = keyof typeof documents
const documentFields = Object.keys(documents) as DocumentField[]

/** Documents that only some shops need. */
export const foodDocuments: DocumentField[] = [
  'foodBusinessLicenseUrl',
  'foodProductionLicenseUrl',
  'productReportUrl',
]
export const mealDocuments: DocumentField[] = ['foodBusinessLicenseUrl', 'healthCertificate']

const newForm = () => ({
  /** Id of the refused application that this one corrects. */
  id: '',
  omryShopType: 0 as 0 | 4,
  companyName: '',
  phone: '',
  province: '',
  city: '',
  county: '',
  provinceCode: undefined as string | undefined,
  cityCode: undefined as string | undefined,
  countryCode: undefined as string | undefined,
  otherAddress: '',
  longitude: undefined as string | undefined,
  latitude: undefined as string | undefined,
  wxCode: '',
  realName: '',
  idCardNumber: '',
  businesses: [] as Business[],
  otherQualification: '',
  corporateName: '',
  businessStartTime: '',
  businessEndTime: '',
  ...(Object.fromEntries(documentFields.map((field) => [field, ''])) as Record<DocumentField, string>),
})
export type ShopForm = ReturnType<typeof newForm>

/** Fills the form with a refused application. */
function formOf(shop: MyShop): ShopForm {
  const form = newForm()
  for (const field of Object.keys(form) as (keyof ShopForm & keyof MyShop)[])
    if (shop[field]) Object.assign(form, { [field]: shop[field] })
  return {
    ...form,
    omryShopType: shop.omryShopType === 4 ? 4 : 0,
    county: shop.country ?? '',
    wxCode: shop.wxCode === 'null' ? '' : (shop.wxCode ?? ''),
    otherQualification: shop.other_qualification ?? '',
    businesses: (shop.shopBusinessReflections ?? []).map(({ businessId, businessName, businessType }) => ({
      id: businessId,
      childName: businessName,
      pid: businessType,
    })),
  }
}

/** The state of an application for a shop. With a refused application, it corrects that one. */
export function useShopForm(refused: MyShop | undefined) {
  const form = useDraft(`shopApplication${refused?.id ?? ''}`, refused ? formOf(refused) : newForm(), [
    'idCardNumber',
  ])

  const pictures = Object.fromEntries(
    documentFields.map((field) => [field, usePictures({ max: 1, form, field })]),
  ) as Record<DocumentField, ReturnType<typeof usePictures>>
  const qualifications = usePictures({ max: 3, form, field: 'otherQualification' })
  const isFood = () => sellsFood(form.businesses.map(({ id }) => id))
  const isShown = (field: DocumentField) =>
    (isFood() && foodDocuments.includes(field)) ||
    (form.omryShopType === 4 && mealDocuments.includes(field)) ||
    ![...foodDocuments, ...mealDocuments].includes(field)

  return {
    form,
    qualifications,
    documents: (fields: DocumentField[]) =>
      fields.map((field) => {
        const [name, sign] = documents[field]
        return { field, name, sign, pictures: pictures[field] }
      }),
    /** Whether all pictures in the form have been uploaded. If not, the user is notified. */
    checkUploads: () =>
      [...documentFields.filter(isShown).map((field) => pictures[field]), qualifications].every((each) =>
        each.addresses(),
      ),
    sellsFood: isFood,
    /** The application in the format of the server. */
    applicationData(): BusinessApplication {
      const { businesses, province, city, county, ...fields } = form
      const hidden = documentFields.filter((field) => !isShown(field))
      return {
        ...fields,
        ...Object.fromEntries(hidden.map((field) => [field, ''])),
        companyName: form.companyName.trim(),
        userId: currentUser()?.userId ?? '',
        address: province + city + county,
        province,
        city,
        county,
        country: county,
        shopBusinessIds: businesses.map(({ id }) => id).join(','),
      }
    },
  }
}
export type ShopApplication = ReturnType<typeof useShopForm>

type Rule = [field: string, isRight: boolean, complaint: string]

/** Validation rules, in the order of the form. */
export function rulesOf(form: ShopForm): Rule[] {
  const isFood = sellsFood(form.businesses.map(({ id }) => id))
  const servesMeals = form.omryShopType === 4
  const filled = (field: keyof ShopForm, complaint: string, isNeeded = true): Rule => [
    field,
    !isNeeded || Boolean(String(form[field] ?? '').trim()),
    complaint,
  ]
  return [
    filled('companyName', '请填写店铺名称'),
    ['companyName', lengthOf(form.companyName) <= 16, '名称不能超过16个字符'],
    filled('phone', '请填写联系电话'),
    ['phone', validationRules.tel.test(form.phone), '请填写正确的手机号码'],
    ['county', Boolean(form.city), '请选择店铺所在省市区'],
    filled('otherAddress', '请选择店铺所在详细地址'),
    filled('realName', '请输入法人真实姓名'),
    filled('idCardNumber', '请输入法人身份证件号码'),
    ['idCardNumber', validationRules.identity.test(form.idCardNumber), '请填写正确的身份证件号码'],
    filled('businessImageUrl', '请上传营业执照'),
    filled('idCardFrontImageUrl', '请上传身份证正面照'),
    filled('idCardBackImageUrl', '请上传身份证反面照'),
    filled('idCardHandImageUrl', '请上传手持身份证件照'),
    ['businesses', form.businesses.length > 0, '请选择类目'],
    filled('foodBusinessLicenseUrl', '请上传食品经营许可证', isFood || servesMeals),
    filled('foodProductionLicenseUrl', '请上传食品生产许可证', isFood),
    filled('productReportUrl', '请上传产品检测报告', isFood),
    filled('corporateName', '请填写公司名称'),
    filled('healthCertificate', '请上传健康证', servesMeals),
    filled('businessStartTime', '请选择营业时间', servesMeals),
  ]
}
