/*
 * Adds switches that approve or refuse the requested bank card changes, and a note of the cards
 * under each user's name.
 */
import { cardsOf } from '../records/banks'
import { identityOf } from '../records/identities'
import { addNote, addSwitches } from './page'

addSwitches('银行卡变更', [
  {
    label: '通过银行卡变更',
    run: ({ bankCards }) => `通过银行卡变更：${bankCards.approve()}个申请`,
  },
  {
    label: '驳回银行卡变更',
    ask: '原因',
    // An empty input is falsy, so the default reason is used.
    run: ({ bankCards }, reason) =>
      `驳回银行卡变更：${bankCards.refuse(reason || '手持身份证照片不清晰，请重新上传')}个申请`,
  },
])

addNote(({ users }) => ({
  title: '各人名下的银行卡',
  rows: users.all.flatMap((user) =>
    cardsOf(user).map(({ bank, number, phone }) => [
      identityOf(user).realName,
      bank.shortName,
      number,
      `预留手机 ${phone}`,
    ]),
  ),
}))
