/*
 * Connects the phone's chat to the talks kept in `talks.ts`. Each route is wrapped by `talking`,
 * which checks the user's key, finds or creates the talk and wraps the result in `ok`. Replies do
 * not come back with these requests: they follow later over the `service` line, which admits users
 * by the same check.
 */
import type { ChatSendRequest, ChatStart } from '../../src/kit/phone/serviceChat'
import { fingerprintOf } from '../../src/common/fingerprint'
import { addLines } from '../lines'
import type { World } from '../records/world'
import { form, ok, refuse, serviceCenter, type Call } from '../servers'
import { talksOf } from './talks'

/** Customer service of companies, for requests of the phone's chat module. */

/** Users prove their identity to each company with a different key. Guests have an id that nobody else can guess. */
function isOwnAccount({ users }: World, { accessId, userId = '', key = '' }: Partial<ChatStart>) {
  // The key of a known user must be the fingerprint of the company's id with one of the user's
  // current tokens.
  const user = users.byId(userId)
  if (!user) return userId.length > 16 && userId === key
  return users.tokensOf(user).some((token) => fingerprintOf([accessId, token]) === key)
}

addLines('service', {
  admit: (world, name, key) => {
    // The name has the form `accessId/userId`, which must agree with the `line` that `talksOf`
    // builds.
    const [accessId, userId = ''] = name.split('/')
    return isOwnAccount(world, { accessId, userId, key }) ? { id: userId, name: userId } : undefined
  },
  speak: () => '请重新进入会话',
})

const talking =
  (answer: (c: Call, talk: ReturnType<ReturnType<typeof talksOf>['of']>) => object) => (c: Call) => {
    const start = form<ChatStart>(c)
    // The module sends the whole start record with each request.
    c.var.unread.clear()
    // Checked before `of`, which would create a talk for a refused request too.
    if (!start.accessId || !isOwnAccount(c.var.world, start)) return refuse(c, '无法连接客服', 401)
    const talk = talksOf(c.var.world).of({ accessId: start.accessId, userId: start.userId ?? '' })
    return ok(c, answer(c, talk))
  }

serviceCenter.post(
  '/chat/begin',
  talking((_, { served }) => ({
    status: true,
    ykfChatStatusEnum: served === 'robot' ? 'KF_Robot_Status' : 'KF_Claim_Status',
  })),
)

const pageSize = 15
serviceCenter.post(
  '/chat/messages',
  talking((c, { messages }) => {
    const { pageNumber = 1 } = form<{ pageNumber: number }>(c)
    // Page 1 holds the 15 newest messages, and page 2 starts at index 15. `toReversed` copies the
    // list, so the stored one stays oldest first.
    const from = (pageNumber - 1) * pageSize
    return { status: true, messages: messages.toReversed().slice(from, from + pageSize) }
  }),
)

serviceCenter.post(
  '/chat/send',
  talking((c, talk) => ({
    status: true,
    msgItem: talksOf(c.var.world).take(talk, form<ChatSendRequest>(c) as ChatSendRequest),
  })),
)

// Status 1 is also the answer when a person is serving already; 0 means that nobody is on duty.
serviceCenter.post(
  '/chat/person',
  talking((c, talk) => ({ status: talksOf(c.var.world).takeOver(talk) ? 1 : 0 })),
)

serviceCenter.post(
  '/chat/leave',
  talking((c, talk) => {
    const { content = '', idempotencyKey = '' } = form(c)
    talksOf(c.var.world).leave(talk, content, idempotencyKey)
    return { status: true }
  }),
)
