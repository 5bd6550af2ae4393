import type { Journey } from '../../../../../tools/journeys/journey'

/** A shopper sends feedback to the mall. */
export default {
  as: 'shopper',
  start: '/pages/subPackage/mine/feedBack/index',
  steps: [
    { fill: /^请描述您使用/, with: '收到的橙子有坏果' },
    { fill: '请输入您的手机号', with: '13800000001' },
    { tap: '提交反馈', risky: true },
  ],
  end: '反馈成功',
  made: ({ feedback }) => feedback.map(({ details }) => details),
  needsKeys: true,
} satisfies Journey
