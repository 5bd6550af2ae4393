import { addressApi, type AddressForm, type AddressRecord } from '@/common/api/address'
import { useApi } from '@/common/api/endpoint'
import { useEvent } from '@/common/eventBus'
import { currentUser } from '@/common/signIn/user'
import { usePagedList } from '../usePagedList'

export type AddressList = ReturnType<typeof useAddressList>

/** The user's address book, whole or searched by name and phone. */
export function useAddressList({ pageSize = 10 } = {}) {
  const api = useApi(addressApi)
  const { userId = '' } = currentUser() ?? {}
  /** What the shown addresses were searched for: further pages belong to it, whatever has been typed since. */
  let found = ''

  const addresses = usePagedList((page) => api.listUserAddresses({ userId, nameOrPhone: found, ...page }), {
    pageSize,
  })

  /** The only address of a book is the default. A search that finds one says nothing about the book. */
  async function settleDefault() {
    const [only, ...others] = addresses.rows
    if (!only || others.length || !addresses.ended || found || only.is_default) return
    const { id, user_id, name, phone, province, city, county, detailed } = only
    const fields = { id, userId: user_id, name, phone, province, city, county, detailed }
    const reply = await api.saveUserAddress({ ...fields, isDefault: 1 })
    if (reply?.success && addresses.rows[0] === only) addresses.rows = [{ ...only, is_default: true }]
  }

  /** What has just been saved is missed among the former rows, and written once more: they go at once. */
  let isOutdated = false
  async function reload() {
    const load = isOutdated ? addresses.restart : addresses.reload
    isOutdated = false
    await load()
    await settleDefault()
  }
  function find(text: string) {
    found = text.trim()
    return reload()
  }

  let written: AddressForm | undefined
  useEvent('addressSaved', (form) => {
    isOutdated = true
    if (!form.id) written = form
  })

  return {
    addresses,
    reload,
    find,
    /** The address that has been added since this was last asked, once the list holds it. */
    takeAdded() {
      const form = written
      written = undefined
      const isIt = (address: AddressRecord) =>
        (['name', 'phone', 'county', 'detailed'] as const).every((field) => address[field] === form?.[field])
      return addresses.rows.find(isIt)
    },
  }
}
