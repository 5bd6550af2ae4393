/*
 * Picks the customer service's reply to a question by testing the word patterns in order; the
 * first match decides. The robot and the person draw on the same topics, but the robot adds
 * related questions or offers a person, while the person adds a closing phrase. Nothing is
 * remembered between calls, so the caller says who is serving.
 */
import type { ChatMessage } from '../../src/kit/phone/serviceChat'

type Said = Pick<ChatMessage, 'msgType' | 'message' | 'common_questions_group' | 'showHtml'>

const text = (message: string): Said => ({ msgType: 'text', message })

/** The robot's answers, by words in the question. */
const topics: [words: RegExp, answer: string, related: string[]][] = [
  [
    /发货|物流|快递|多久到/,
    '现货商品会在付款后48小时内发出，发货后可以在“我的订单”里查看物流。',
    ['怎么修改收货地址？', '快递丢了怎么办？'],
  ],
  [
    /退款|退货|售后/,
    '在“我的订单”里找到该订单，点“申请退款”即可。商家同意后，款项会原路退回。',
    ['退款多久到账？', '退货运费谁承担？'],
  ],
  [/到账/, '原路退回：微信、支付宝当天到账，银行卡1至3个工作日。', []],
  [/运费/, '质量问题由商家承担运费；七天无理由退货的运费由买家承担。', []],
  [/地址/, '付款前可以在确认订单时修改；付款后、发货前可以在订单详情里修改。', []],
  [/丢/, '请联系我们登记快递单号，核实后会为您补发或退款。', []],
  [/提货[券劵]/, '提货劵可以在提货劵商城里使用，余额在“我的”页面查看。', ['提货劵会过期吗？']],
  [/过期/, '提货劵长期有效，店铺优惠券请在到期前使用。', []],
  [/密码/, '忘记密码可以在登录页点“忘记密码”，用手机验证码重新设置。', []],
]

const common = [
  { name: '订单', list: ['多久发货？', '怎么申请退款？', '退款多久到账？'] },
  { name: '账户', list: ['提货劵怎么用？', '忘记密码怎么办？'] },
]

export const greeting: Said = {
  msgType: 'NewPushQues',
  message: '您好，我是智能客服，有问题随时问我。',
  common_questions_group: common,
}

/** The reply to a text, picture, video or voice message. */
export function answerTo(question: string, served: 'robot' | 'person'): Said {
  if (served === 'person') {
    // For messages other than text, `take` passes the type as the question. The robot has no such
    // cases: `image` matches no topic there and leads to the offer of a person.
    if (question === 'image') return text('图片收到了，我帮您看一下，请稍等。')
    if (question === 'voice') return text('好的，我听一下您的留言。')
    if (question === 'video') return text('视频收到了，我核实后马上回复您。')
    const found = topics.find(([words]) => words.test(question))
    return text(found ? `${found[1]}还有别的可以帮您吗？` : '好的，我已经记录下来了，会尽快为您处理 :blush:')
  }
  if (question === '##常见问题##') return greeting
  const found = topics.find(([words]) => words.test(question))
  if (!found)
    return {
      msgType: 'text',
      showHtml: true,
      message: '这个问题我还在学习，您可以<a href="#" m7_action="robotTransferAgent">转人工客服</a>。',
    }
  const [, answer, related] = found
  // With one related question the list is “1：提货劵会过期吗？”. Without any it is an empty text, and the
  // answer goes out alone.
  const list = related.map((question, index) => `${index + 1}：${question}`).join('\n')
  return text(list ? `${answer}\n为您找到相关问题：\n${list}` : answer)
}
