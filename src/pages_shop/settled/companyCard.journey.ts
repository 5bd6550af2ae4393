import type { Journey } from '../../../tools/journeys/journey'

/** An applicant enters the bank account of a new shop. */
export default {
  as: 'newcomer',
  start: '/pages_shop/settled/bindCard',
  steps: [
    { tap: '建设银行' },
    { tap: '所属银行', unless: '建设银行' },
    { fill: '请填写所属支行', with: '杭州高新支行' },
    { fill: '请输入银行账户完整名称', with: '杭州吴悠果业有限公司' },
    { fill: '请输入银行账号', with: '6217000122334455' },
    { tap: '获取验证码' },
    { fill: '请填写短信验证码', with: ({ smsCodes }, { phone }) => smsCodes.read(phone) },
    { tap: '下一步', risky: true },
  ],
  end: '请填写店铺名称',
  made: ({ corporateCards, users }) =>
    users.all.flatMap((user) => corporateCards.of(user) ?? []).map(({ number, branch }) => [number, branch]),
  needsKeys: true,
} satisfies Journey
