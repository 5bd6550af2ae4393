import { shallowReactive } from 'vue'
import type { AddressPickRequest } from '@/common/addressPick'
import { addressApi, type AddressRecord } from '@/common/api/address'
import { bindApi } from '@/common/api/endpoint'
import { useEvent } from '@/common/eventBus'
import { useApp } from '@/common/services'

/**
 * Where an order that is being placed goes: to the user's default address, until he picks another.
 *
 *   const delivery = useDeliveryAddress()
 *   onLoad(delivery.loadDefault)
 *   <button @click="delivery.change">{{ delivery.address?.detailed ?? '点击选择地址' }}</button>
 */
export function useDeliveryAddress() {
  const services = useApp()
  const { queryDefaultAddress } = bindApi(addressApi, services)

  const delivery = shallowReactive({
    address: undefined as AddressRecord | undefined,
    async loadDefault() {
      const reply = await queryDefaultAddress()
      // It may arrive after another has been picked.
      if (reply?.success) delivery.address ??= reply.data ?? undefined
    },
    change() {
      const { province = '', city = '', county = '', name = '', phone = '' } = delivery.address ?? {}
      const request: AddressPickRequest = {
        payStatus: 1,
        orderId: '',
        addreess: province + city + county,
        consigneeName: name,
        consigneePhone: phone,
      }
      services.$common.routerJump('/pages_other/address/changeAddress', 'navigateTo', { data: request })
    },
  })
  useEvent('checkAddress', ({ address }) => (delivery.address = address))
  return delivery
}
