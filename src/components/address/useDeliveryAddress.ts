import { reactive } from 'vue'
import { useKept } from '@/kit'
import type { AddressPickRequest } from '@/common/addressPick'
import { addressApi, type AddressRecord } from '@/common/api/address'
import { bindApi } from '@/common/api/endpoint'
import { useEvent } from '@/common/eventBus'
import { regionText } from '@/common/regionText'
import { useApp } from '@/common/services'
import { untilKnown } from '@/common/untilKnown'

/**
 * Where an order that is being placed goes: to the user's default address, until he picks another.
 *
 *   const delivery = useDeliveryAddress()
 *   onLoad(delivery.isKnown)
 *   <button @click="delivery.change">{{ delivery.address?.detailed ?? '点击选择地址' }}</button>
 */
export function useDeliveryAddress() {
  const services = useApp()
  const { queryDefaultAddress } = bindApi(addressApi, services)
  const address = useKept<AddressRecord>('address')
  useEvent('checkAddress', (picked) => (address.value = picked.address))

  const delivery = reactive({
    address,
    loading: false,
    /** Answers whether the address is known, if he has one. */
    isKnown: untilKnown(async () => {
      if (address.value) return true
      delivery.loading = true
      const reply = await queryDefaultAddress()
      delivery.loading = false
      if (!reply?.success) return false
      // It may arrive after another has been picked.
      address.value ??= reply.data ?? undefined
      return true
    }),
    change() {
      const { name = '', phone = '' } = address.value ?? {}
      const request: AddressPickRequest = {
        payStatus: 1,
        orderId: '',
        addreess: address.value ? regionText(address.value) : '',
        consigneeName: name,
        consigneePhone: phone,
      }
      services.$common.routerJump('/pages_other/address/changeAddress', 'navigateTo', { data: request })
    },
  })
  return delivery
}
