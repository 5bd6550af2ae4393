import { shareToWeChat } from '@/kit'
import { appConfig } from '../settings'
import { siteAddress } from './site'

/** Shares a page to a WeChat chat as a card of the mall's mini program. The path has no leading slash. */
export const shareCard = (title: string, picture: string, path: string) =>
  shareToWeChat('chat', {
    kind: 'card',
    title,
    picture,
    miniProgram: { id: appConfig.miniProgram, path, webUrl: siteAddress() },
  })
