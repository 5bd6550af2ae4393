import { picture } from '../pictures'
import type { User } from './users'

/** People worth signing in as. Their password is for all the same. */
export const password = 'tavix123'

export const people = (): User[] => [
  {
    name: 'shopper',
    userId: '1001',
    phone: '13800000001',
    password,
    nickname: '林小满',
    avatar: picture.avatar('1f469'),
  },
]
