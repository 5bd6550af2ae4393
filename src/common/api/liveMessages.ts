import { readPayload } from '../payload'
import { readRecord } from '../readRecord'
import type { ListPage, PagingByNo } from '../reply'
import { withAccountId, portal } from './endpoint'

/** An interaction with the user's clips, or the result of a review. */
export interface AccountMessage {
  id: string
  /** 21 is a comment, which can be replied to. */
  msgType: number
  sendAccountId: string
  sendAccountName: string
  sendAccountIco: string
  /** The comment, or the clip's caption. */
  showBusContext: string
  /** The clip's cover. */
  showBusUrl: string
  showBusTime: string
  /** A JSON string, or the object itself. */
  busContext: string | ClipSubject
  isReader: 0 | 1
  /** Set on reviews: 4 approved, 5 refused, with the reason. */
  checkResult?: number
  showDesc?: string
}

/** The subject of a message: a clip, a comment on a clip, or a reviewed clip. */
export type ClipSubject =
  | { clipId: string; clipAccountId: string }
  | { infoId: string; videoAccountId: string; id: string; parentId?: string }
  | { createdTime: string }

/** Returns the subject of a message, if it can be read. */
export const subjectOf = ({ busContext }: AccountMessage) =>
  typeof busContext === 'string'
    ? (readPayload(readRecord(busContext)) as ClipSubject | undefined)
    : busContext

/** Messages of the live area: notices, and interactions with the user's clips. */
export const liveMessagesApi = {
  queryInteractiveMessagePage: portal<ListPage<AccountMessage>, PagingByNo>(
    '/portal/short/accMsg/queryInteractiveMessagePage',
    withAccountId,
  ),
  /** `isReader` 0 returns unread notices only. */
  queryMessagePage: portal<ListPage<AccountMessage>, PagingByNo & { isReader?: 0 }>(
    '/portal/short/accMsg/queryMessagePage',
    withAccountId,
  ),
  updateIsReader: portal<unknown, { id: string }>('/portal/short/accMsg/updateIsReader', { quiet: true }),
  /** `resultCode` 1 means deleted. */
  deleteById: portal<{ resultCode: number } | null, { id: string }>('/portal/short/accMsg/deleteById'),
}
