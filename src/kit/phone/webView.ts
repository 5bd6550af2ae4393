import { Capacitor } from '@capacitor/core'
import { securedAddress } from './files'

/**
 * On a phone, foreign pages open in a web view of their own. In a frame of the app they could call the phone's plugins,
 * and would have no cookies. A browser uses sandboxed frames.
 */
export const hasWebViews = () => Capacitor.isNativePlatform()

/** Shows a web address, or a whole page as HTML. Resolves when the user closes it. */
export async function showInWebView({
  address,
  html = '',
  title = '',
}: {
  address?: string
  html?: string
  title?: string
}) {
  const { BackgroundColor, InAppBrowser } = await import('@capgo/inappbrowser')
  const url = address ? securedAddress(address) : `data:text/html;charset=utf-8,${encodeURIComponent(html)}`
  let close = () => {}
  const closed = new Promise<void>((done) => (close = done))
  const listener = await InAppBrowser.addListener('closeEvent', () => close())
  try {
    await InAppBrowser.openWebView({
      url,
      title,
      showArrow: true,
      // Android's back key first goes back within the page.
      activeNativeNavigationForWebview: true,
      // Keeps the phone's navigation bar from covering the page.
      enabledSafeBottomMargin: true,
      // The same as the app's pages, also on an iPhone in dark mode.
      toolbarColor: '#ffffff',
      backgroundColor: BackgroundColor.WHITE,
    })
    await closed
  } finally {
    await listener.remove()
  }
}
