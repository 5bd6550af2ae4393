import type { PushMessage } from '../src/kit/phone/simulated/push'
import type { Call } from './servers'

/** Sends a code by text message. Answers whether it went: the last one may have been sent only just now. */
export function sendCode(c: Call, phone: string) {
  const code = c.var.world.smsCodes.send(phone)
  if (code) toPhone(c, { title: '短信', text: `【TavixAI】验证码 ${code}，5分钟内有效，请勿告诉他人。` })
  return Boolean(code)
}

/** In a browser the played phone takes the message from the answer and shows it. */
const toPhone = (c: Call, message: PushMessage) =>
  c.header('x-phone-message', encodeURIComponent(JSON.stringify(message)))
