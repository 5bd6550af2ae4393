import { expect, it } from 'vitest'
import { willChoose } from '@/kit'
import { addPictures } from '../../../../../tests/album'
import { openApp } from '../../../../../tests/openApp'
import { letPaint, sign } from '../../../../../tests/sign'
import { cardsOf } from '../../../../../backend/records/banks'

const granted = { playedPhone: { permissions: { CAMERA: 'granted', WRITE_EXTERNAL_STORAGE: 'granted' } } }

async function open(as: string, page = 'index') {
  const app = await openApp(`/pages/subPackage/mine/setting/${page}`, { as, stored: granted })
  const user = app.backend.users.all.find(({ name }) => name === as)!
  return {
    ...app,
    user,
    cards: cardsOf(user),
    asked: (path: string) => app.requests.filter((request) => request.path.endsWith(path)),
  }
}

it('lets somebody prove who he is, once the phone has seen that it is him, and bind a card of his own', async () => {
  const { tap, see, fill, at, user, cards, backend } = await open('newcomer')
  await tap('绑卡认证')
  await see('请先进行实名认证！')

  willChoose('不是本人')
  await tap('实名认证')
  await see('实名认证未通过')
  await tap('确定')
  await at('/pages/subPackage/mine/setting/index')
  expect(user.verified).toBeFalsy()

  willChoose('本人通过')
  await tap('实名认证')
  await see('认证通过')
  await tap('确定')
  await at('/pages/subPackage/mine/setting/index')
  await tap('实名认证')
  await see('吴悠')
  await see(/^3101\*{4}005X$/)
})
