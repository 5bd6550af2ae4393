import { password } from '../records/people'
import { addNote, addSwitches } from './page'

addNote(({ users }) => ({
  title: `可以登录的人（密码都是 ${password}）`,
  rows: users.all.map(({ name = '', phone, nickname, about = '' }) => [nickname, phone, about, name]),
}))

addNote(({ smsCodes }) => ({
  title: '短信验证码',
  rows: smsCodes.all().map(({ phone, code }) => [phone, code]),
}))

addSwitches('短信', [{ label: '让已发出的验证码过期', run: (world) => world.smsCodes.expire() }])
