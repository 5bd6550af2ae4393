import type { AddressRecord } from '@/common/api/address'
import { useApi } from '@/common/api/endpoint'
import { promotionAddressesApi, type PromotionAddress } from '@/common/api/promotionAddresses'
import { $encryptParamsText } from '@/common/cipher'
import { readPage } from '@/common/listPages'
import type { Paging } from '@/common/reply'
import type { OtherBook } from '../address/address-form.vue'
import { useOnce } from '../useOnce'
import { usePagedList } from '../usePagedList'

const read = (address: PromotionAddress): AddressRecord => ({
  id: address.id,
  user_id: address.accounts ?? '',
  name: address.user_name,
  phone: address.phone,
  province: address.province,
  city: address.city,
  county: address.county ?? '',
  detailed: address.detail_add,
  is_default: address.type === 1,
})

/** Returns a function that requests a page of the user's address book in the promotion market. */
export function useMarketAddressPages() {
  const api = useApi(promotionAddressesApi)
  return async (page: Paging) => {
    const reply = await api.selectUserAddress(page)
    if (!reply.success) return reply
    return { ...reply, data: { ...reply.data, list: readPage(reply.data).rows.map(read) } }
  }
}

/** The user's address book in the promotion market. The default address comes first. */
export const useMarketAddresses = () => usePagedList(useMarketAddressPages(), { pageSize: 50 })

/** Adapts the address form to the market's address book. */
export function useMarketBook(byDefault: string): OtherBook {
  const api = useApi(promotionAddressesApi)
  const addAddress = useOnce(api.addUserAdd)
  return {
    async save({ name, phone, province, city, county, detailed, isDefault }, id) {
      const fields = { province, city, county, detailAdd: detailed, type: isDefault ? 1 : 2 } as const
      const reply = id
        ? await api.updateUserAdd({ ...fields, id, userName: name, phone })
        : await addAddress({
            ...fields,
            userName: $encryptParamsText(name),
            phone: $encryptParamsText(phone),
          })
      return reply.success ? { ...reply, message: id ? '修改地址成功' : '新增地址成功' } : reply
    },
    words: {
      name: ['收货人', '请输入收货人姓名', '请填写收货人'],
      phone: ['手机号', '请输入收货人手机号', '请填写手机号码'],
      region: ['所在地区', '请选择省市区', '请填写收货地址'],
      detailed: ['详细地址', '如道路、门牌号、小区、楼栋号、单元等', '请填写详细地址'],
      wrongPhone: '手机号码有误，请重填',
      byDefault,
    },
  }
}
