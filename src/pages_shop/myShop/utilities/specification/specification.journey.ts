import type { Journey } from '../../../../../tools/journeys/journey'

/** A merchant saves a specification for new goods. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/utilities/specification/add',
  steps: [
    { fill: '请填写规格名称', with: '成熟度' },
    { fill: '请输入规格值1', with: '九成熟' },
    { tap: /^提交$/, risky: true },
  ],
  end: '新增成功',
  made: ({ specifications }) => specifications.all.map(({ name }) => name),
  isAlwaysTested: true,
  needsKeys: true,
} satisfies Journey
