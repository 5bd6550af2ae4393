import { picture } from '../pictures'
import type { User } from './users'

/** A user's official identity, independent of the name in the mall. */
export interface Identity {
  realName: string
  idNumber: string
  front: string
  back: string
}

const names: Record<string, string> = {
  1001: '林小满',
  1002: '周大山',
  1003: '苏晚晴',
  1004: '陈启明',
  1005: '吴悠',
  1006: '何丰收',
  1007: '江小舟',
}
const others = ['王小明', '李思雨', '张子涵', '刘一诺', '赵雨桐']

export function identityOf({ userId }: User): Identity {
  const realName = names[userId] ?? others[Number(userId) % others.length]!
  const idNumber = `31010419900${(Number(userId) % 9) + 1}15${userId.slice(-3)}X`
  return {
    realName,
    idNumber,
    front: picture.banner('居民身份证', realName, '1faaa', 3, 856, 540),
    back: picture.banner('国徽面', '居民身份证 长期有效', '1f3db-fe0f', 1, 856, 540),
  }
}

/** Whether the data in a form matches the user's identity. */
export function isIdentityOf(user: User, named: { realName?: string; idNumber?: string }) {
  const { realName, idNumber } = identityOf(user)
  return realName === named.realName && idNumber === named.idNumber?.toUpperCase()
}
