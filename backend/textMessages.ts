import type { PushMessage } from '../src/kit/phone/simulated/banner'
import type { Call } from './servers'

/** Sends a code by SMS. Returns false when the last one was sent too recently. */
export function sendCode(c: Call, phone: string) {
  const code = c.var.world.smsCodes.send(phone)
  if (code) toPhone(c, { title: '短信', text: `【TavixAI】验证码 ${code}，5分钟内有效，请勿告诉他人。` })
  return Boolean(code)
}

/** In a browser, the simulated phone takes the message from this header and shows it. */
const toPhone = (c: Call, message: PushMessage) =>
  c.header('x-phone-message', encodeURIComponent(JSON.stringify(message)))
