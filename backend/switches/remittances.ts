import type { Remittance } from '../records/remittances'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Decides on all open remittances as the mall's staff. */
const decision = (label: string, decided: 'accepted' | 'refused' | 'void', usual?: string) => ({
  label,
  ask: usual && '原因',
  run({ remittances }: World, reason: string) {
    const moved = remittances.all.filter((each: Remittance) =>
      remittances.decide(each, decided, reason || usual),
    )
    return `${label}：${moved.length}笔`
  },
})

addSwitches('货款汇款审核', [
  decision('汇款已到账，通过审核', 'accepted'),
  decision('驳回汇款', 'refused', '凭证图片模糊，看不清流水号，请重新上传'),
  decision('作废汇款', 'void', '与前一笔汇款重复，本次提交作废'),
])
