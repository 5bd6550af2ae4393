import { request } from '@/kit'
import { appConfig } from '@/common/settings'
import { getStored, setStored } from '@/common/stored'

declare module '@/common/stored' {
  interface Stored {
    /** The phone's public IP address, and when it was determined. */
    userIp: { value: string; timestamp: number }
  }
}

const maxAge = 30 * 60_000

/** Updates the IP address, which the market's payment partners require. */
export async function refreshIp() {
  const saved = getStored('userIp')
  if (saved && Date.now() - saved.timestamp < maxAge) return
  try {
    const { data } = await request({ url: appConfig.ipEcho, method: 'GET' })
    if (typeof data === 'string')
      setStored('userIp', { value: data.replace(/[\r\n]+/g, ''), timestamp: Date.now() })
  } catch (error) {
    console.warn(error)
  }
}
