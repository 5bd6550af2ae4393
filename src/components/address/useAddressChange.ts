import { modal, navigateBack, toast, usePage, type ClosingText } from '@/kit'
import type { AddressRecord } from '@/common/api/address'
import { useLeaveLater } from '../useLeaveLater'
import { useSubmit } from '../useSubmit'

/**
 * Replaces the current address with the selected one after a confirmation, then navigates back. `changeAddress`
 * resolves to whether the change succeeded.
 */
export function useAddressChange(
  changeAddress: (address: AddressRecord) => Promise<unknown>,
  done: string,
  cancelText: ClosingText = '取消',
) {
  const page = usePage()
  const leaveLater = useLeaveLater()
  return useSubmit(async (address: AddressRecord | undefined) => {
    if (!address) return toast('请选择收货地址')
    const question = { title: '温馨提示', content: '确认是否更换收货地址', confirmText: '确认', cancelText }
    if (!(await modal(page, question))) return
    if (!(await changeAddress(address))) return
    void toast(done, { duration: 1000 })
    await leaveLater(navigateBack)
  })
}
