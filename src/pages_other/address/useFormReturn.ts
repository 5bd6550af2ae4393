import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'

/** Returns from a form to the list that opened it, even when that list is no longer below it. */
export function useFormReturn() {
  const { $common } = useApp()
  return () =>
    $common.repages(
      getStored('fromAddressSelected') ? '/pages_other/address/changeAddress' : '/pages_other/address/manage',
      'redirectTo',
    )
}
