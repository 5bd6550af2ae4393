import { switches } from '../switches/page'

/** The external web chat of the market's customer service. */
switches.get('/h5/static/h5/webchat.html', (c) =>
  c.html(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>在线客服</title><style>
body{display:flex;flex-direction:column;height:100vh;margin:0;background:#f5f6f8;font:15px/1.5 system-ui,sans-serif}
main{flex:1;overflow:auto;padding:16px}p{width:fit-content;max-width:75%;margin:0 0 12px;padding:10px 14px;border-radius:12px;background:#fff;overflow-wrap:anywhere}
.own{margin-left:auto;background:#1d6ff2;color:#fff}form{display:flex;gap:8px;padding:10px;background:#fff}
input{flex:1;min-width:0;padding:10px 14px;border:0;border-radius:20px;background:#f2f3f5;font:inherit}
button{padding:0 18px;border:0;border-radius:20px;background:#1d6ff2;color:#fff;font:inherit}</style>
<main><p>您好，推广市场客服为您服务，请问有什么可以帮您？</p></main>
<form><input aria-label="消息" placeholder="请输入您的问题"><button>发送</button></form><script>
const [main, form, field] = ['main', 'form', 'input'].map((name) => document.querySelector(name))
const say = (text, own) => {
  const line = main.appendChild(document.createElement('p'))
  line.textContent = text
  line.className = own ? 'own' : ''
  line.scrollIntoView()
}
form.onsubmit = (event) => {
  event.preventDefault()
  if (!field.value.trim()) return
  say(field.value, true)
  field.value = ''
  setTimeout(() => say('已收到您的问题，客服正在核实，请稍候。'), 800)
}
</script>`),
)
