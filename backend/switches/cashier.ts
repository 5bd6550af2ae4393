/*
 * Serves a simulated payment page on which the user picks how a payment ends. GET finds the bill
 * by the `order` query and offers a button per entry of `endings`; POST reports the chosen ending
 * to the bill and shows the closing text. An article page shares the same HTML frame.
 */
import type { Context } from 'hono'
import { minute } from '../dates'
import type { Variables } from '../servers'
import { switches } from './page'
import { findBill, notify } from './payments'

/**
 * A partner's payment page, shown in a frame of the app or in a browser window of its own. The user chooses how the
 * payment ends.
 */
const endings = {
  success: ['确认支付', '支付成功，请返回商家'],
  later: ['支付，稍后到账', '银行处理中，请稍后在商家查看结果'],
  failed: ['支付失败', '支付失败，请返回商家重试'],
  cancel: ['取消支付', '已取消支付，请返回商家'],
} as const

const page = (body: string) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>收银台</title><style>
body{margin:0;padding:48px 24px;font:16px/1.6 system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif;color:#222;text-align:center;background:#fff}
b{display:block;margin:8px 0 4px;font-size:40px}small{color:#888}form{display:grid;gap:12px;margin-top:40px}
button{height:48px;border:0;border-radius:24px;background:#f0f1f3;font:inherit}button:first-child{background:#1d6ff2;color:#fff}</style>${body}</html>`

const choose = (c: Context<{ Variables: Variables }>) => {
  const order = c.req.query('order') ?? ''
  const bill = findBill(c.var.world, order)
  if (!bill) return c.html(page('<p>订单不存在</p>'), 404)
  const choices = Object.entries(endings).map(
    ([ending, [label]]) => `<button name="ending" value="${ending}">${label}</button>`,
  )
  // The form has no action, so it posts back to the same address and keeps the `order` query that
  // the POST handler needs.
  return c.html(
    page(
      `<small>合作银行收银台（模拟）</small><b>¥${bill.amount}</b><small>${bill.title}</small>` +
        `<form method="post">${choices.join('')}</form>`,
    ),
  )
}
switches.get('/cashier', choose)

switches.post('/cashier', async (c) => {
  const bill = findBill(c.var.world, c.req.query('order') ?? '')
  const ending = String((await c.req.parseBody()).ending)
  // A missing field becomes the text `undefined`, which is no ending, so the choices appear again.
  // Without a bill, `choose` answers 404.
  if (!bill || !(ending in endings)) return choose(c)
  const [, said] = endings[ending as keyof typeof endings]
  // Settles after 15 seconds, directly on the bill, so `conditions.paymentDelay` plays no part
  // here.
  if (ending === 'later') setTimeout(() => bill.settle('success'), minute / 4)
  // A reason from `notify` replaces the success text below. A delayed notification returns nothing
  // yet, so the usual text is shown.
  const refused =
    ending === 'later' ? undefined : notify(c.var.world, bill, ending as 'success' | 'failed' | 'cancel')
  return c.html(page(`<p>${refused ?? said}</p>`))
})

/** An article on another web site. */
switches.get('/article', (c) =>
  c.html(
    page(`<h2>在微信里打不开下载页？</h2><p style="text-align:left">点右上角的“···”，选择“在浏览器打开”，
即可下载TavixAI智能商城。安装后用手机号登录，购物车和订单都在。</p>`),
  ),
)
