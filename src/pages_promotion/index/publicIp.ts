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
/** Not an error page, or the sign-in page of a hotel's network. */
const isAddress = (text: string) => /^[\da-f.:]+$/i.test(text)

/** Updates the IP address, which the market's payment partners require. */
export async function refreshIp() {
  const saved = getStored('userIp')
  if (saved && Date.now() - saved.timestamp < maxAge) return
  try {
    const { data } = await request({ url: appConfig.ipEcho, method: 'GET' })
    const value = String(data).replace(/[\r\n]+/g, '')
    if (isAddress(value)) setStored('userIp', { value, timestamp: Date.now() })
  } catch (error) {
    console.warn(error)
  }
}
