import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'

/** Leads from a form back to the list that opened it, also when that list is not below it any more. */
export function useFormReturn() {
  const { $common } = useApp()
  return () =>
    $common.repages(
      getStored('fromAddressSelected') ? '/pages_other/address/changeAddress' : '/pages_other/address/manage',
      'redirectTo',
    )
}
