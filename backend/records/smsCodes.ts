const validFor = 5 * 60_000
const pause = 55_000
/** Six digits are soon guessed: so often may somebody be wrong. */
const mostMistakes = 5

interface SmsCode {
  code: string
  at: number
  mistakes: number
  spent?: true
}

/** Codes sent by text message. One holds until it is used, five minutes have gone by, or the next is sent. */
export function createSmsCodes() {
  const sent = new Map<string, SmsCode>()
  return {
    /** All that may still be used, the latest first. */
    all: () => [...sent].reverse().flatMap(([phone, { code, spent }]) => (spent ? [] : { phone, code })),

    /** The code that this phone received last. */
    read(phone: string) {
      const last = sent.get(phone)
      return last?.spent ? undefined : last?.code
    },

    /** Gives nothing when the last one has only just been sent. */
    send(phone: string) {
      const last = sent.get(phone)
      if (last && !last.spent && Date.now() - last.at < pause) return undefined
      const code = String(Math.floor(Math.random() * 900_000) + 100_000)
      sent.delete(phone)
      sent.set(phone, { code, at: Date.now(), mistakes: 0 })
      return code
    },

    /** What is wrong with a code; nothing when it is right. It may be used once: see `spend`. */
    complaint(phone: string, code: string | undefined) {
      const expected = sent.get(phone)
      if (!expected) return '验证码错误'
      // Its answer may have been lost.
      if (expected.spent && expected.code === code) return '验证码已使用，请重新获取'
      if (expected.mistakes >= mostMistakes) return '验证码错误次数过多，请重新获取'
      if (expected.spent || expected.code !== code) {
        expected.mistakes++
        return '验证码错误'
      }
      if (Date.now() - expected.at > validFor) return '验证码已过期，请重新获取'
      return undefined
    },
    spend(phone: string) {
      const used = sent.get(phone)
      if (used) used.spent = true
    },

    expire() {
      for (const code of sent.values()) code.at = 0
    },
  }
}
