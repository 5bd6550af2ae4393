import { reactive } from 'vue'
import { setPageStateBelow, usePageState } from '@/kit'
import type { AddressPickRequest } from '@/common/places/addressPick'
import { addressApi, type AddressRecord } from '@/common/api/address'
import { bindApi } from '@/common/api/endpoint'
import { eventBus, useEvent } from '@/common/eventBus'
import { regionText } from '@/common/places/regionText'
import { useApp } from '@/common/services'
import { loadOnce } from '@/common/loadOnce'
import { pointAt } from '../forms/pointAt'
import { useAddressList } from './useAddressList'

/** Selects an address for the order on the page below. */
export function pickAddress(address: AddressRecord) {
  const picked: AddressRecord = { ...address, payStatus: 1 }
  setPageStateBelow('address', picked)
  eventBus.emit('checkAddress', { address: picked })
}

export type DeliveryAddress = ReturnType<typeof useDeliveryAddress>

/**
 * The delivery address of an order that is being placed: the user's default address until another is selected. Changes
 * made in the address book meanwhile apply to the order too.
 *
 *     const delivery = useDeliveryAddress()
 *     onShow(delivery.isKnown)
 *     <button @click="delivery.change">{{ delivery.address?.detailed ?? '点击选择地址' }}</button>
 */
export function useDeliveryAddress() {
  const services = useApp()
  const { queryDefaultAddress } = bindApi(addressApi, services)
  const book = useAddressList({ pageSize: 50 })
  const address = usePageState<AddressRecord>('address')

  let isPicked = false
  useEvent('checkAddress', (picked) => {
    address.value = picked.address
    isPicked = true
  })

  async function takeDefault() {
    delivery.loading = true
    const reply = await queryDefaultAddress()
    delivery.loading = false
    if (!reply?.success) return false
    // The user may have selected another address before this response.
    address.value ??= reply.data ?? undefined
    return true
  }

  /**
   * Reloads the address after a visit to the address book. It may have been edited or deleted there, and a newly added
   * address is meant for this order.
   */
  async function readBook() {
    const before = address.value
    const { addresses } = book
    const isHere = ({ id }: AddressRecord) => id === before?.id
    await book.reload()
    while (!addresses.ended && !addresses.failed && !addresses.rows.some(isHere)) {
      // A newer reload is running. Its result counts.
      if (addresses.loading) return false
      await addresses.next()
    }
    if (addresses.failed) return false
    if (address.value !== before) return true
    const { rows } = addresses
    const [added, found] = [book.takeAdded(), rows.find(isHere)]
    address.value = (!isPicked && added) || (found ?? rows.find((each) => each.is_default) ?? rows[0])
    return true
  }

  let ask = loadOnce(address.value ? readBook : takeDefault)

  const delivery = reactive({
    address,
    loading: false,
    /** Resolves to whether the address has loaded, which includes that the user has none. */
    isKnown: () => ask(),
    /** Looks the address up in the address book again: it may have been deleted elsewhere. */
    renew: () => (ask = loadOnce(readBook))(),
    /** Shows what is wrong with the address. Opens the address book when the user has none yet. */
    complain(words: string) {
      pointAt('delivery', words)
      if (!address.value) delivery.change()
    },
    change() {
      isPicked = false
      ask = loadOnce(readBook)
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
