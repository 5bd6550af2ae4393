import { switches } from './page'

/** A foreign web site for parcel tracking. */
switches.get('/parcels', (c) =>
  c.html(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>快递查询</title><style>body{margin:0;padding:48px 24px;font:16px/1.6 system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif;color:#222;text-align:center;background:#fff}
input,button{width:100%;height:48px;margin-top:16px;padding:0 16px;box-sizing:border-box;border:1px solid #ddd;border-radius:24px;font:inherit}
button{border:0;background:#24c163;color:#fff}small{color:#888}</style>
<h1>快递查询</h1><form><input name="number" placeholder="请输入运单号"><button>查询</button></form>
<p><small>${c.req.query('number') ? '暂无该运单的物流信息，请稍后再查' : '合作方的查询网站（模拟）'}</small></p></html>`),
)
