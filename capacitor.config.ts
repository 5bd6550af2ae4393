import type { CapacitorConfig } from '@capacitor/cli'
import { oldestWebView } from './tools/olderPhones.ts'

// A deployment's own settings come first: what is set already stays.
for (const file of ['.env.production.local', '.env']) {
  try {
    process.loadEnvFile(file)
  } catch {
    // The file is not there.
  }
}

export default {
  appId: process.env.APP_ANDROID_PACKAGE,
  appName: 'TavixAI智能商城',
  webDir: 'dist-phone',
  backgroundColor: '#F8F8F8',
  // Phones with an older web view show this page in place of the app. Huawei counts its own versions.
  android: { minWebViewVersion: oldestWebView, minHuaweiWebViewVersion: 12 },
  server: { errorPath: 'outdated.html' },
  plugins: {
    // The servers know no app's origin: requests go out from the phone itself.
    CapacitorHttp: { enabled: true },
    // The start screen stands until the app takes it away; never longer, since the app may not have started.
    SplashScreen: { launchShowDuration: 8000, backgroundColor: '#FFA028' },
    StatusBar: { overlaysWebView: true, style: 'DARK' },
    // Android leaves a web view that reaches behind the clock as it is, and lays the keyboard over it.
    Keyboard: { resizeOnFullScreen: true },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
} satisfies CapacitorConfig
