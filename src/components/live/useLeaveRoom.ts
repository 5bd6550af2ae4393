import { toast } from '@/kit'
import { useApp } from '@/common/services'
import { useLeaveLater } from '../useLeaveLater'

/** Shows why the user cannot stay in a live room, and leaves its page. */
export function useLeaveRoom() {
  const { $common } = useApp()
  const leaveLater = useLeaveLater()
  return (reason: string, options?: Parameters<typeof toast>[1]) => {
    void toast(reason, options)
    void leaveLater(() => $common.backOrHome(), 2000)
  }
}
