const validFor = 5 * 60_000
const pause = 55_000
/** Wrong attempts before a code is locked, since six digits are easy to guess. */
const maxMistakes = 5

interface SmsCode {
  code: string
  at: number
  mistakes: number
  spent?: true
}

/** SMS codes. A code is valid for five minutes, until it is used, or until the next one is sent. */
export function createSmsCodes() {
  const sent = new Map<string, SmsCode>()
  return {
    /** All codes that were not used yet, newest first. */
    all: () => [...sent].reverse().flatMap(([phone, { code, spent }]) => (spent ? [] : { phone, code })),

    /** The last code sent to this phone, unless it was used. */
    read(phone: string) {
      const last = sent.get(phone)
      return last?.spent ? undefined : last?.code
    },

    /** Returns undefined when the last code was sent less than 55 seconds ago. */
    send(phone: string) {
      const last = sent.get(phone)
      if (last && !last.spent && Date.now() - last.at < pause) return undefined
      const code = String(Math.floor(Math.random() * 900_000) + 100_000)
      sent.delete(phone)
      sent.set(phone, { code, at: Date.now(), mistakes: 0 })
      return code
    },

    /** Checks a code. Returns the reason when it is wrong. A correct code can be used once: see `spend`. */
    complaint(phone: string, code: string | undefined) {
      const expected = sent.get(phone)
      if (!expected) return '验证码错误'
      // The response to the first use may have been lost.
      if (expected.spent && expected.code === code) return '验证码已使用，请重新获取'
      if (expected.mistakes >= maxMistakes) return '验证码错误次数过多，请重新获取'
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
