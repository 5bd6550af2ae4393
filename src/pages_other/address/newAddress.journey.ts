import type { Journey } from '../../../tools/journeys/journey'

/** A user adds another address. */
export default {
  as: 'shopper',
  start: '/pages_other/address/manage',
  steps: [
    { tap: '新增收货地址' },
    { fill: '请输入收货人姓名', with: '林小雨' },
    { fill: '请输入联系电话', with: '13900000021' },
    { tap: '请选择所在省市区' },
    { tap: /^朝阳区$/ },
    { tap: /^市辖区$/ },
    { tap: /^北京市$/ },
    { fill: '请输入详细地址', with: '望京街9号' },
    { tap: '保存', risky: true },
  ],
  end: '望京街9号',
  made: ({ addresses }) => addresses.of('1001').map(({ name, detailed }) => [name, detailed]),
  isAlwaysTested: true,
  needsKeys: true,
} satisfies Journey
