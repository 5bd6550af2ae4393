import type { CapacitorConfig } from '@capacitor/cli'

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
  webDir: 'dist',
  backgroundColor: '#F8F8F8',
  plugins: {
    // The servers know no app's origin: requests go out from the phone itself.
    CapacitorHttp: { enabled: true },
    // The start screen stands until the app has something to show.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#FFA028' },
    StatusBar: { overlaysWebView: true, style: 'DARK' },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
} satisfies CapacitorConfig
