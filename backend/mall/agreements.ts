import { openPaths } from '../../src/common/api/openPaths'
import { form, mall2, ok, refuse } from '../servers'

mall2.post(openPaths.content.getAgreement, (c) => {
  const { agrId } = form(c)
  const found = c.var.world.agreements.find((agreement) => agreement.agrId === Number(agrId))
  return found ? ok(c, found) : refuse(c, '协议不存在')
})
