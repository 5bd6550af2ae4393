/*
 * Simulates people whom a promoter invites. Switches register a friend under an inviter and let
 * the newest invited user buy something; both work directly on the world's records. The web pages
 * do the same from outside: the registration form creates a user tied to the inviter in its link,
 * and the franchise page shows a form or, once a name is in the query, a confirmation.
 */
import { yuan } from '../money'
import { homeOf } from '../records/friends'
import { pay } from '../records/order'
import { password } from '../records/people'
import type { User } from '../records/users'
import type { World } from '../records/world'
import { addSwitches, switches } from './page'

/** Actions of a promoter's friends outside the app. */

const names = ['程晓雨', '陆遥', '苏木', '叶知秋', '高远', '夏初', '林深', '江小白', '许诺', '安宁']

/** The user with this phone number, or the promoter. */
const inviterOf = ({ users }: World, phone: string) => users.byPhone(phone || '13800000004')

function acceptInvitation(world: World, inviter: User) {
  const { users } = world
  const count = users.all.length
  // The user count makes both the phone number and the name: with 12 users the friend gets
  // 13710000012 and the third name in the list. Names repeat after ten registrations, while the
  // number moves on because registering raises the count.
  const friend = users.register(`137${String(10_000_000 + count)}`, password, inviter.userId)
  friend.nickname = names[count % names.length]!
  return friend
}

/** Buys the named goods for a friend and pays at once. */
function buy({ orders, goods }: World, buyer: User, wanted: string) {
  const found = goods.named(wanted)
  const sku = found?.skus[0]
  // Covers both an unknown name and goods without any variant, since `sku` is undefined in either
  // case.
  if (!found || !sku) return '没有这件商品'
  // Renames the person's fields to those of an order's address; the rest of the home is passed on
  // as it is.
  const { name: consigneeName, phone: consigneePhone, ...home } = homeOf(buyer)
  const lines = [{ goods: found, sku, count: 1, price: sku.price, from: sku }]
  const address = { consigneeName, consigneePhone, ...home }
  const order = orders.place({ buyer, kind: 0, channel: 1, lines, address })
  // `place` returns a text when it refuses the order. That text becomes the switch's message, and
  // nothing is paid.
  if (typeof order === 'string') return order
  pay(order)
  return `${buyer.nickname}买了${found.name}，实付¥${yuan(sku.price)}`
}

addSwitches('邀请与粉丝', [
  {
    label: '好友接受邀请注册',
    ask: '邀请人手机号，不填为陈启明',
    run(world, phone) {
      const inviter = inviterOf(world, phone)
      if (!inviter) return '没有这个邀请人'
      const friend = acceptInvitation(world, inviter)
      return `${friend.nickname}（${friend.phone}）成为${inviter.nickname}的粉丝`
    },
  },
  {
    label: '最新的粉丝下单',
    ask: '商品名称，不填为龙井',
    run(world, wanted) {
      // Takes the last user in the list who has an inviter, whoever that is, not just fans of the
      // default promoter.
      const latest = world.users.all.findLast(({ inviterId }) => inviterId)
      return latest ? buy(world, latest, wanted || '明前龙井') : '还没有粉丝'
    },
  },
])

const page = (title: string, content: string) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{margin:0;padding:40px 24px;font:16px/1.6 system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif;color:#222;text-align:center;background:#fff8f0}
h1{font-size:22px}input,button,a{display:block;width:100%;height:48px;margin-top:16px;padding:0 16px;box-sizing:border-box;border:1px solid #e5dccf;border-radius:24px;background:#fff;font:inherit;line-height:46px}
button,a{border:0;background:#ff7a3d;color:#fff;text-decoration:none}small{color:#888}</style>${content}</html>`

/** The mall's web page on which invited people register. The link's fragment identifies the inviter. */
switches.get('/registration/', (c) =>
  c.html(
    page(
      '注册Tavix',
      `<h1>好友邀请您注册Tavix</h1><p>好物天天有，朋友一起逛</p>
<form method="post"><input type="hidden" name="inviter"><input name="phone" type="tel" placeholder="请输入手机号" required pattern="1[2-9][0-9]{9}"><input name="password" type="password" placeholder="请设置密码" required minlength="6"><button>立即注册</button></form>
<script>document.forms[0].inviter.value=new URLSearchParams(location.hash.split('?')[1]).get('id')</script>`,
    ),
  ),
)

// The browser does not send a link's fragment, so the form's script copies the `id` from it into
// the hidden `inviter` field: `#/join?id=7` gives 7.
switches.post('/registration/', async (c) => {
  const { inviter, phone, password } = Object.fromEntries(await c.req.formData()) as Record<string, string>
  const { users } = c.var.world
  // The first failing check gives the message. The format comes before the lookup by phone, and
  // with a known inviter the last check yields `false`, which means no fault.
  const fault = !/^1[2-9]\d{9}$/.test(phone ?? '')
    ? '手机号不正确'
    : users.byPhone(phone!)
      ? '该手机号已注册，请直接登录'
      : !users.byId(inviter!) && '邀请链接已失效'
  if (!fault) users.register(phone!, password!, inviter)
  return c.html(page('注册Tavix', `<h1>${fault || '注册成功'}</h1><a href="/pages/index">去逛逛</a>`))
})

/** The maker's page for applying to open a franchise store. */
switches.get('/franchise', (c) =>
  c.html(
    page(
      '申请加盟',
      c.req.query('name')
        ? '<h1>申请已提交</h1><p>招商经理会在三个工作日内联系您</p>'
        : `<h1>开一家家门口的好店</h1><p>留下联系方式，我们为您介绍加盟政策</p>
<form><input name="name" placeholder="您的姓名" required><input name="phone" type="tel" placeholder="联系电话" required><input name="city" placeholder="意向城市"><button>提交申请</button></form>`,
    ),
  ),
)
