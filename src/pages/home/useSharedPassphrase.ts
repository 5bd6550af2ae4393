import {
  copyText,
  hasPrivacyConsent,
  openLayer,
  modal,
  onShow,
  osName,
  readAddress,
  readClipboard,
  toast,
} from '@/kit'
import { acceptInvitation } from '@/common/sharing/invitation'
import { isSignedIn } from '@/common/navigation'
import { readPassphrase } from '@/common/sharing/passphrase'
import { useApp } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import type { ShowPopup } from './usePopupTurns'

declare module '@/common/stored' {
  interface Stored {
    /** The person knows that the home tab looks at the clipboard. */
    plaste: boolean
  }
}

/** A friend's passphrase on the clipboard leads to the page that he shared. */
export function useSharedPassphrase(popup: ShowPopup) {
  const app = useApp()
  let seen = ''
  /** What was on the clipboard last. */
  let present = ''
  /** A guest has followed it: it shows once more when he has signed in. */
  let waits = false

  onShow(() => {
    if (!hasPrivacyConsent()) return
    // An iPhone asks by itself.
    if (osName() === 'android' && !getStored('plaste')) popup('clipboard', explain)
    else void look()
  })

  async function explain() {
    await modal({
      title: '温馨提示',
      content: 'Tavix访问了粘贴板，我们需要访问您的剪切板，便于您更快写入表单信息',
      showCancel: false,
    })
    setStored('plaste', true)
    void look()
  }

  async function look() {
    const text = await readClipboard()
    present = text
    const address = readPassphrase(text)
    const isDue = text !== getStored('ownPassphrase') && (text !== seen || (waits && isSignedIn()))
    if (!address || !isDue) return
    seen = text
    waits = false
    const { default: Passphrase } = await import('./passphrase.vue')
    popup('passphrase', async () => follow(text, address, await openLayer(Passphrase, { text }, 'away')))
  }

  async function follow(text: string, address: string, answer: 'open' | 'close' | 'away') {
    if (answer === 'away') return
    const { path, query } = readAddress(address)
    const invites = path === '/pages/home'
    if (invites && answer === 'open') app.$store.wxminidatafun(query)
    if (answer === 'open' && !isSignedIn()) {
      // Signing in accepts an invitation.
      waits = !invites
      return app.$common.requireLogin()
    }
    // Somebody may have copied something else meanwhile.
    if (present === text) void copyText('')
    if (answer === 'close') return
    if (invites) return toast((await acceptInvitation(app)) ?? '')
    app.$common.routerJump(address)
  }
}
