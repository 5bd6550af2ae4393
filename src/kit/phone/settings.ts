import { Capacitor } from '@capacitor/core'
import { toast } from '../feedback/feedback'
import { openLazyLayer } from '../loadCode'
import { whileInOtherApp } from './foreground'
import { isSimulated } from './simulated/standIn'

/** Opens this app's page in the phone's settings. */
export const openAppSettings = () => open('ApplicationDetails')

export const openNotificationSettings = () => open('AppNotification')

export const openLocationSettings = () => open('Location')

async function open(page: 'ApplicationDetails' | 'AppNotification' | 'Location') {
  if (Capacitor.isNativePlatform()) {
    const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
    // An iPhone only opens the app's own page, which contains all of these settings.
    await NativeSettings.open({ optionAndroid: AndroidSettings[page], optionIOS: IOSSettings.App })
    return
  }
  if (isSimulated())
    await whileInOtherApp(() =>
      openLazyLayer(undefined, () => import('./simulated/PhoneSettings.vue'), {}, undefined),
    )
  else await toast('请在浏览器的设置中更改')
}
