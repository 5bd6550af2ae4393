import type { AttractInvestApplication } from '@/common/api/recruitment'

type Occupation = AttractInvestApplication['occupationType']

interface Question {
  field: 'nameInfo' | 'address' | 'description'
  label: string
  /** A multi-line text. */
  long?: true
}

export const occupations: { value: Occupation; text: string }[] = [
  { value: 1, text: '企业老板' },
  { value: 2, text: '个体户老板' },
  { value: 3, text: '普通职员' },
  { value: 4, text: '其他' },
]

/** Optional questions for each occupation. */
export const questions: Record<Occupation, Question[]> = {
  1: [
    { field: 'nameInfo', label: '企业名称' },
    { field: 'address', label: '企业地址' },
    { field: 'description', label: '经营范围', long: true },
  ],
  2: [
    { field: 'nameInfo', label: '公司名称' },
    { field: 'address', label: '公司地址' },
    { field: 'description', label: '经营范围', long: true },
  ],
  3: [
    { field: 'nameInfo', label: '从事行业' },
    { field: 'description', label: '您的职位' },
  ],
  4: [{ field: 'description', label: '备注说明' }],
}
