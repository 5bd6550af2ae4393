import { isLocationOn, modal, openLocationSettings, toast } from '@/kit'

/** Whether the phone can be located. Who has switched that off is led to its settings. */
export async function askLocationService() {
  if (await isLocationOn()) return true
  if (await modal({ title: '提示', content: '请打开定位服务功能' })) await openLocationSettings()
  void toast('请打开手机的定位功能')
  return false
}
