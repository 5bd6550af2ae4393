import { openPaths } from '../../src/common/api/openPaths'
import { form, mall, ok, refuse } from '../servers'

mall.post(openPaths.content.getAgreement, (c) => {
  const { agrId } = form(c)
  const found = c.var.world.agreements.find((agreement) => agreement.agrId === Number(agrId))
  return found ? ok(c, found) : refuse(c, '协议不存在')
})
