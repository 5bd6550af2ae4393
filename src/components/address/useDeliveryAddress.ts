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

/** An address has been picked for the order of the page below. */
export function pickAddress(address: AddressRecord) {
  const picked: AddressRecord = { ...address, payStatus: 1 }
  setPageStateBelow('address', picked)
  eventBus.emit('checkAddress', { address: picked })
}

export type DeliveryAddress = ReturnType<typeof useDeliveryAddress>

/**
 * Where an order that is being placed goes: to the user's default address, until he picks another. What he does in his
 * address book meanwhile holds for the order too.
 *
 *   const delivery = useDeliveryAddress()
 *   onShow(delivery.isKnown)
 *   <button @click="delivery.change">{{ delivery.address?.detailed ?? '点击选择地址' }}</button>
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
    // It may arrive after another has been picked.
    address.value ??= reply.data ?? undefined
    return true
  }

  /** The address may have been changed there, or deleted; one that was added is meant for this order. */
  async function readBook() {
    const before = address.value
    const { addresses } = book
    const isHere = ({ id }: AddressRecord) => id === before?.id
    await book.reload()
    while (!addresses.ended && !addresses.failed && !addresses.rows.some(isHere)) {
      // The book is being read once more: that reading counts.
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
    /** Answers whether the address is known, if he has one. */
    isKnown: () => ask(),
    /** Looks for it in his address book again: it may have been deleted elsewhere. */
    renew: () => (ask = loadOnce(readBook))(),
    /** Says what is wrong with it. Who has none yet is led to where he writes one. */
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
