import { Capacitor } from '@capacitor/core'

/**
 * On a phone, somebody else's page stands in a web view of its own: in a frame of ours it could call the phone's
 * plugins, and would have no cookies. A browser's frames are closed.
 */
export const hasWebViews = () => Capacitor.isNativePlatform()

/** Shows a web address, or a whole page as HTML, until the person closes it. */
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
  const url = address ?? `data:text/html;charset=utf-8,${encodeURIComponent(html)}`
  let close = () => {}
  const closed = new Promise<void>((done) => (close = done))
  const listener = await InAppBrowser.addListener('closeEvent', () => close())
  try {
    await InAppBrowser.openWebView({
      url,
      title,
      showArrow: true,
      // Android's back key leads back within the page first.
      activeNativeNavigationForWebview: true,
      // The phone's own keys stand below the page, and not on it.
      enabledSafeBottomMargin: true,
      // As our pages, also on an iPhone that is set to dark.
      toolbarColor: '#ffffff',
      backgroundColor: BackgroundColor.WHITE,
    })
    await closed
  } finally {
    await listener.remove()
  }
}
