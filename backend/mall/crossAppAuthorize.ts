import { mall, ok, signedIn } from '../servers'

/** Authorizes the sibling app, which passes the text to its own server. */
mall.post('/api/omryuser/vrelAuthorize', signedIn, (c) =>
  ok(c, c.var.cipher.seal({ userId: c.var.user.userId, phone: c.var.user.phone }), '授权成功'),
)
