import type { World } from '../records/world'
import { addNote, addSwitches } from './page'

/** All invited shops answer at once. */
const answer = (label: string, given: 'bound' | 'declined') => ({
  label,
  run({ storeInvitations, shops }: World) {
    const answered = storeInvitations.all.filter((each) => storeInvitations.answer(each, given))
    const names = answered.map(({ shopId }) => shops.byId(shopId)?.name)
    return `${label}：${names.join('、') || '没有待答复的邀请'}`
  },
})

addSwitches('加盟店邀请', [answer('受邀店铺接受邀请', 'bound'), answer('受邀店铺拒绝邀请', 'declined')])

addNote(({ storeInvitations }) => ({
  title: '还可以邀请的店铺',
  rows: storeInvitations
    .free()
    .slice(0, 5)
    .map((shop) => [shop.name, `店铺ID ${shop.id}`, storeInvitations.registrationOf(shop).phone]),
}))
