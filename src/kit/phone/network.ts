import { Capacitor } from '@capacitor/core'
import { onScopeDispose } from 'vue'

export type NetworkType = 'none' | '2g' | '3g' | '4g' | '5g' | 'wifi' | 'unknown'

const plugin = () => import('@capacitor/network')

/** A browser only knows whether it is online; a phone also knows the kind of network. */
export async function networkType(): Promise<NetworkType> {
  if (!Capacitor.isNativePlatform()) return navigator.onLine ? 'wifi' : 'none'
  const { Network } = await plugin()
  return typeOf((await Network.getStatus()).connectionType)
}

const typeOf = (type: string): NetworkType => (type === 'cellular' ? '4g' : (type as NetworkType))

/** Ends with the component in whose setup it is called. Also returns a function that unsubscribes. */
export function onNetworkChange(run: (type: NetworkType) => void) {
  const end = follow(run)
  onScopeDispose(end, true)
  return end
}

function follow(run: (type: NetworkType) => void) {
  if (Capacitor.isNativePlatform()) {
    const listener = plugin().then(({ Network }) =>
      Network.addListener('networkStatusChange', ({ connectionType }) => run(typeOf(connectionType))),
    )
    return () => void listener.then(({ remove }) => remove())
  }
  const online = () => run('wifi')
  const offline = () => run('none')
  addEventListener('online', online)
  addEventListener('offline', offline)
  return () => {
    removeEventListener('online', online)
    removeEventListener('offline', offline)
  }
}
