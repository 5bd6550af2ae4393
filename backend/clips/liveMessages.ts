/*
 * Shows users the messages that the clip store collected for them, and lets them mark one as read
 * or delete it. Every request starts from `messagesOf`, so users reach only their own messages.
 * Two lists divide these by kind: likes and comments in one, results of reviews in the other.
 * `messageRecord` builds each entry around what `contentOf` derives from the kind of message.
 */
import type { AccountMessage, ClipSubject } from '../../src/common/api/liveMessages'
import { oneOf, optional, unused } from '../accepts'
import { timeText } from '../dates'
import { type Call, form, liveAccountOf, liveSignedIn, ownAccount, ok, portal, recordsPage } from '../servers'
import { clipsOf } from './clipsOf'
import type { Message } from './records'

/** Messages to authors of clips: likes, comments and results of reviews. */

type MessageContent = Pick<
  AccountMessage,
  'msgType' | 'sendAccountId' | 'sendAccountName' | 'sendAccountIco' | 'showBusContext'
> & { subject: ClipSubject; checkResult?: number; showDesc?: string }

/**
 * The `subject` is kept apart from the other fields, because `messageRecord` has to encode it
 * depending on the type.
 */
function contentOf({ clip, about }: Message): MessageContent {
  // A clip that was never approved has no `clipId`, so its author's id stands in.
  const clipId = clip.clipId ?? clip.id
  // Reviews have no sender, which leaves the three sender fields empty.
  const by = 'by' in about ? about.by : 'comment' in about ? about.comment.author : undefined
  const sender = {
    sendAccountId: by?.id ?? '',
    sendAccountName: by?.name ?? '',
    sendAccountIco: by?.avatar ?? '',
  }
  switch (about.kind) {
    case 'like':
      return {
        ...sender,
        msgType: 20,
        showBusContext: '赞了你的视频',
        subject: { clipId, clipAccountId: clip.author.id },
      }
    case 'comment': {
      const { id, under, text } = about.comment
      return {
        ...sender,
        msgType: 21,
        showBusContext: text,
        // As on the real server, 0 means none.
        subject: { infoId: clipId, videoAccountId: clip.author.id, id, parentId: under?.id ?? '0' },
      }
    }
    // Clips published in the app have no title, so their text appears instead.
    case 'review':
      return {
        ...sender,
        msgType: 10,
        showBusContext: clip.title || clip.text,
        subject: { createdTime: timeText(clip.at) },
        checkResult: about.accepted ? 4 : 5,
        showDesc: about.reason,
      }
  }
}

function messageRecord(message: Message): AccountMessage {
  const { subject, ...content } = contentOf(message)
  return {
    ...content,
    id: message.id,
    showBusUrl: message.clip.cover,
    showBusTime: timeText(message.at),
    // As on the real server, some messages contain an object and others JSON.
    busContext: content.msgType === 20 ? subject : JSON.stringify(subject),
    isReader: message.isRead ? 1 : 0,
  }
}

/**
 * Filtering keeps the store's order, newest first, but returns a new array. Its messages are still
 * the stored objects.
 */
const messagesOf = (c: Call) => clipsOf(c.var.world).messages.filter(({ to }) => to === liveAccountOf(c))

function pageOf(c: Call, which: (message: Message) => boolean) {
  const { pageNo, pageSize } = form(c)
  const { records, ...page } = recordsPage(messagesOf(c).filter(which), pageNo, pageSize)
  return ok(c, { ...page, records: records.map(messageRecord) })
}
portal.post('/portal/short/accMsg/queryInteractiveMessagePage', liveSignedIn, ownAccount('accountId'), (c) =>
  pageOf(c, ({ about }) => about.kind !== 'review'),
)
const messageFields = unused({ isReader: optional(oneOf(0)) })
portal.post(
  '/portal/short/accMsg/queryMessagePage',
  liveSignedIn,
  ownAccount('accountId'),
  messageFields,
  (c) => {
    // The value may arrive as a number or a string, hence the conversion. Without the field, read
    // messages are listed too.
    const onlyUnread = String(form(c).isReader) === '0'
    return pageOf(c, ({ about, isRead }) => about.kind === 'review' && !(onlyUnread && isRead))
  },
)

const requestedMessage = (c: Call) => messagesOf(c).find(({ id }) => id === form(c).id)
portal.post('/portal/short/accMsg/updateIsReader', liveSignedIn, (c) => {
  // Changes the stored message itself. An unknown id, or that of another user's message, changes
  // nothing and still succeeds.
  const message = requestedMessage(c)
  if (message) message.isRead = true
  return ok(c)
})
portal.post('/portal/short/accMsg/deleteById', liveSignedIn, (c) => {
  const message = requestedMessage(c)
  // The message must be removed from the store's own array, as `messagesOf` returns a copy.
  // `resultCode` tells whether there was one to delete.
  const { messages } = clipsOf(c.var.world)
  if (message) messages.splice(messages.indexOf(message), 1)
  return ok(c, { resultCode: message ? 1 : 0 })
})
