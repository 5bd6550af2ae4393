import { formatDate, readDate } from '@/common/dates'
import { serverNow } from '@/common/serverClock'
import type { ChatMessage } from '@/kit'

/** The emoji shortcodes of the customer service, including its misspellings. */
const emojiShortcodes: [emoji: string, shortcode: string][] = `
😀 :smile:|😁 :smiley:|🤣 :joy:|😅 :sweat_smile:|😆 :laughing:|😊 :blush:|😋 :stuck_out_tongue_winking_eye:|😎 :sunglasses:
😍 :heart_eyes:|😘 :kissing_heart:|😉 :wink:|😠 :angry:|😑 :expressionless:|🙄 :roll_eyes:|😏 :smirk:|😣 :persevere:
😥 :disappointed_relieved:|🤐 :zipper-mouth:|😢 :cry:|😴 :sleeping:|😟 :worried:|😰 :cold_sweat:|😳 :flushed:|😧 :anguished:
😤 :triumph:|😭 :sob:|😈 :trollface:|😛 :stuck_out_tongue_closed eyes:|😨 :fearful:|😱 :scream:|🤬 :anger:|😷 :mask:
🤢 :omiting:|😇 :innocent:|🤭 :grin:|💀 :skull:|👻 :ghost:|💩 :hankey:|💪 :muscle:|👈 :point_left:|👉 :point_right:
🖐 :five:|👌 :ok_hand:|👍 :thumbsup:|👎 :thumbsdown:|✊ :punch:|👏 :clap:|🙏 :pray:|✌ :yeah:|👄 :lips:
💔 :broken_heart:|💖 :heart:|💤 :zzz:|💧 :droplet:|🌙 :crescent_moon:|🌞 :sun_with_face:|⚡️ :zap:|❗ :exclamation:
❓ :question:|⭐ :star:`
  .trim()
  .split(/[|\n]/)
  .map((row) => {
    const gap = row.indexOf(' ')
    return [row.slice(0, gap), row.slice(gap + 1)]
  })

export const replaceEmojiShortcodes = (text: string) =>
  emojiShortcodes.reduce((all, [emoji, shortcode]) => all.replaceAll(shortcode, emoji), text)

/** Parses the time of a message: a date, or milliseconds as a number or string. */
export const readChatTime = (when: ChatMessage['when']) =>
  readDate(typeof when === 'string' && /^\d+$/.test(when) ? Number(when) : when)

/** Formats the time of a message: only the time for today, with the year for other years. */
export function formatChatTime(time: number | string | undefined, now = serverNow()) {
  const at = readChatTime(time ?? now)
  if (!at) return '时间格式错误'
  if (formatDate(at, 'yyyyMMdd') === formatDate(now, 'yyyyMMdd')) return formatDate(at, 'hh:mm')
  const isThisYear = formatDate(at, 'yyyy') === formatDate(now, 'yyyy')
  return formatDate(at, isThisYear ? 'MM月dd日 hh:mm' : 'yyyy年MM月dd日 hh:mm')
}

const marker = '为您找到相关问题：'

/** Splits a robot's answer from the questions that it suggests, such as "1：多久发货？". */
export function readAnswer(text: string) {
  const [answer = '', list = ''] = text.split(marker)
  const questions = [...list.matchAll(/(\d+)：([^\n？]*)/g)].map(([, number = '', question = '']) => ({
    number,
    text: question.trim(),
  }))
  return { answer: answer.trimEnd(), questions }
}

/** Common questions are sent as a list or as JSON. */
export function commonQuestions({ common_questions_group: groups }: ChatMessage) {
  try {
    const list: unknown = typeof groups === 'string' ? JSON.parse(groups) : groups
    return Array.isArray(list)
      ? (list as { name: string; list?: string[] }[]).flatMap(({ list }) => list ?? [])
      : []
  } catch (error) {
    console.warn('These questions cannot be read', error)
    return []
  }
}

/** Returns the sender's name. */
export function nameOf({ user, isRobot, displayName, agentName }: ChatMessage, companyName: string) {
  if (user === 'robot' || user === 'system' || isRobot === '1') return companyName
  return displayName || (agentName !== 'undefined' && agentName) || companyName
}
