import { expect, it } from 'vitest'
import { anchorRoomsApi } from '../../src/common/api/anchorRooms'
import { bindApi } from '../../src/common/api/endpoint'
import { giftsApi, isGiftGoods } from '../../src/common/api/gifts'
import { liveRoomsApi } from '../../src/common/api/liveRooms'
import { dataOf } from '../../src/common/reply'
import { currentStates, roomStates } from '../../src/common/roomStates'
import { openApp } from '../../tests/openApp'
import { balanceOf } from '../records/book'
import { isOpen } from '../records/catalogue/shops'
import { pay, refund, stateTexts } from '../records/order'
import { roomsOf } from './roomsOf'

const words = { bgUrl: '', coverUrl: '', description: '', name: '苹果专场', shareUrl: '' }
const page = { pageNo: 1, pageSize: 10 }

it('keeps one record of a room for its anchor, its viewers and the books', async () => {
  const { services, backend, switchUser, pass } = await openApp('/pages_login/agree', { as: 'merchant' })
  const anchor = bindApi(anchorRoomsApi, services)
  await anchor.createRoom({ ...words, estimateTime: '' })
  const refused = await anchor.createRoom({ ...words, estimateTime: '' })
  expect(refused).toMatchObject({ success: false, message: '您已有正在进行的直播' })
  const [room] = (await dataOf(anchor.listCurrentRooms({ ...page, isApp: true, statusList: currentStates })))!
  const { no, pushUrl, status } = room!
  expect(status).toBe(roomStates.interrupted)

  const push = (key: string) =>
    fetch(new URL(pushUrl.rtmp).pathname + '/offers', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ key }),
    }).then((reply) => reply.json())
  expect(await push('guessed')).toMatchObject({ success: false })
  const { all } = roomsOf(backend)
  const record = all.find((each) => each.no === no)!
  expect(record.status).toBe(roomStates.interrupted)
  await push(record.pushKey)
  expect(record.status).toBe(roomStates.live)

  await switchUser('shopper', '/pages_login/agree')
  const viewer = bindApi(liveRoomsApi, services)
  const { giveGift } = bindApi(giftsApi, services)
  expect(await dataOf(viewer.enterRoom({ no }))).toMatchObject({ status: 1, rewardSwitch: '1' })
  expect(await bindApi(anchorRoomsApi, services).finishRoom({ no })).toMatchObject({ success: false })
  const gift = {
    giftId: '308',
    giftName: '烟花',
    giftIco: '',
    giftAnimationIco: '',
    giftFirepower: 9900,
  } as const
  const to = { ownerId: record.owner.id, ownerName: '', ownerPhoto: '', roomNo: no, roomName: '' }
  const given = { ...gift, ...to, quantity: 1, sourceType: 'app' } as const
  const [one, again] = [await giveGift(given, 'k1'), await giveGift(given, 'k1')]
  expect(one).toEqual(again)
  expect(record.gifts).toHaveLength(1)

  // The anchor's phone has not polled for offers for a while.
  await pass(13_000)
  await viewer.getFigures({ roomNo: no })
  expect(record.status).toBe(roomStates.disconnected)

  await switchUser('merchant', '/pages_login/agree')
  const income = () => balanceOf(backend.book.of(record.owner.id, 'liveIncome')).available
  const before = income()
  expect(await anchor.finishRoom({ no })).toMatchObject({ success: true })
  expect(income() - before).toBe(495)
  expect(await dataOf(viewer.getFigures({ roomNo: no }))).toMatchObject({
    givers: 1,
    giftNum: 990,
    watchNum: 1,
  })
})

it('removes a gift from the backpack after its refund', async () => {
  const { services, backend } = await openApp('/pages_login/agree', { as: 'shopper' })
  const { createGiftOrder, listGifts, listOwnedGifts } = bindApi(giftsApi, services)
  const { id, extGiftNo, extGiftRepositoryId = '' } = (await dataOf(listGifts()))!.find(isGiftGoods)!
  const owned = async () =>
    (await dataOf(listOwnedGifts()))!.find(({ giftId }) => giftId === id)?.quantity ?? 0
  const { no, owner } = roomsOf(backend).all.find(({ status }) => status === roomStates.live)!
  const goods = { quantity: 2, productId: extGiftNo, repositoryId: extGiftRepositoryId }
  await createGiftOrder({ ...goods, anchorId: owner.id, roomNumber: no }, 'k1')
  const order = backend.orders.all.find(({ roomNo }) => roomNo === no)!
  const [shop] = order.shops
  pay(order)
  expect(await owned()).toBe(2)
  expect(stateTexts[shop!.state]).toBe('待评价')
  refund(order, shop!)
  expect(await owned()).toBe(0)
})

it('has rooms in every state, with goods that are for sale', async () => {
  const { backend } = await openApp('/pages_login/agree')
  const { all } = roomsOf(backend)
  expect(new Set(all.map(({ status }) => status))).toEqual(new Set([0, 1, 2, 4, 5, 6]))
  for (const { goods } of all) {
    expect(goods.length).toBeGreaterThan(2)
    for (const { goods: each } of goods) expect(isOpen(backend.shops.byId(each.shopId)!)).toBe(true)
  }
})
