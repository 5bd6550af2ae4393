import type { PosterBox } from '@/components/share/poster'

/** An agreement as it was signed, to be painted as one picture: all of its words, the signature and the day. */
export function signedAgreement(text: HTMLElement, signature: string, day: string): PosterBox {
  const headings = new Set([...text.querySelectorAll<HTMLElement>('h1, h2, h3, h4')].map(wordsOf))
  const lines = wordsOf(text)
    .split(/\n+/)
    .map((line) => line.trim())
    .filter(Boolean)
  return {
    width: 375,
    padding: 20,
    gap: 10,
    fill: '#fff',
    parts: [
      ...lines.map((line) => ({
        text: line,
        size: 13,
        weight: headings.has(line) ? 600 : 400,
        lines: Infinity,
      })),
      { text: '客户签名：', size: 13 },
      { picture: signature, width: 160, height: 80, whole: true, essential: true },
      { text: `日期：${day}`, size: 13 },
    ],
  }
}

const wordsOf = (element: HTMLElement) => element.innerText
