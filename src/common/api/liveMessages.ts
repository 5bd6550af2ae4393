import { readRecord } from '../readRecord'
import type { ListPage, PagingByNo } from '../reply'
import { withAccountId, portal } from './endpoint'

/** What others have done with one's clips, or what the review has decided. */
export interface AccountMessage {
  id: string
  /** 21: a comment, which can be answered. */
  msgType: number
  sendAccountId: string
  sendAccountName: string
  sendAccountIco: string
  /** The comment, or the words of the clip. */
  showBusContext: string
  /** The clip's cover. */
  showBusUrl: string
  showBusTime: string
  /** JSON, or the record itself. */
  busContext: string | ClipSubject
  isReader: 0 | 1
  /** Of a review: 4 approved, 5 refused, and why. */
  checkResult?: number
  showDesc?: string
}

/** What a message is about: a clip, a comment on one, or a clip that was reviewed. */
export type ClipSubject =
  | { clipId: string; clipAccountId: string }
  | { infoId: string; videoAccountId: string; id: string; parentId?: string }
  | { createdTime: string }

/** What it is about, as far as it says so. */
export const subjectOf = ({ busContext }: AccountMessage) =>
  typeof busContext === 'string' ? readRecord<ClipSubject>(busContext) : busContext

/** Messages of the live area: notices, and what others did with one's clips. */
export const liveMessagesApi = {
  queryInteractiveMessagePage: portal<ListPage<AccountMessage>, PagingByNo>(
    '/portal/short/accMsg/queryInteractiveMessagePage',
    withAccountId,
  ),
  /** With `isReader` 0, only notices that have not been read. */
  queryMessagePage: portal<ListPage<AccountMessage>, PagingByNo & { isReader?: 0 }>(
    '/portal/short/accMsg/queryMessagePage',
    withAccountId,
  ),
  updateIsReader: portal<unknown, { id: string }>('/portal/short/accMsg/updateIsReader', { quiet: true }),
  /** A `resultCode` of 1 means deleted. */
  deleteById: portal<{ resultCode: number } | null, { id: string }>('/portal/short/accMsg/deleteById'),
}
