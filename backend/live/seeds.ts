import { roomStates, type LiveRoomStatus } from '../../src/common/roomStates'
import { day, hour, minute } from '../dates'
import { picture } from '../pictures'
import { balanceOf, decide, withdrawalStates, type WithdrawalState } from '../records/book'
import { numbersFrom } from '../records/catalogue/chance'
import { codePoints } from '../records/catalogue/emoji'
import type { World } from '../records/world'
import { coverOf, videoFile, type VideoName } from '../videos'
import { giftNamed, gifts } from './giftList'
import type { Room, Rooms, Viewer } from './records'
import { payGift, settle } from './wallet'

/** Emoji, title | anchor | video | shop | status | viewers */
const portalRooms = `
🍎 栖霞红富士开园，现摘现发 | 大山果园 | orchard | 519 | 1 | 23680
🦐 凌晨三点的渔港，现在开船 | 山海鲜生 | harbour | 504 | 1 | 158200
🍵 龙井茶山一日，边炒边聊 | 云上茶事 | tea | 507 | 1 | 8642
🌾 五常新米到了，现碾现装 | 青禾粮油 | field | 505 | 1 | 12050
🐑 草原的风吹到你家阳台 | 北方牧场 | pasture | 522 | 1 | 4310
🌶️ 湘味阿姐的灶台，今晚做剁椒鱼头，来聊聊你家乡的味道 | 湘味阿姐 | kitchen | 526 | 1 | 36900
🛋️ 二十平小屋改造进行时 | 木屿生活 | home | 508 | 2 | 2180
🌻 向日葵花田里听你说话 | 花农小夏 | garden | 511 | 1 | 967
🍯 蜂箱开盖，看看今年的蜜 | 秦岭蜂农 | garden | 517 | 0 | 0
🧶 奶奶教你织第一条围巾 | 竹编阿公 | craft | 532 | 0 | 0
🍇 葡萄架下的丰收歌会 | 丰收一家人 | orchard | 517 | 4 | 45200
⛄ 零下三十度的冰上集市 | 雪乡阿力 | winter | 522 | 4 | 88100
🍄 雨后进山捡蘑菇 | 林间小屋 | forest | 521 | 4 | 12600
🦀 大闸蟹绑绳大赛回放 | 湖上人家 | harbour | 524 | 6 | 30300
`

/** Earlier rooms of the mall's users: user id, age in days, title, status, minutes, videos and viewers. */
const ownRooms: [string, number, string, LiveRoomStatus, number, VideoName[], number][] = [
  ['1002', 2, '冰糖心苹果专场，今天不赚钱交个朋友', 4, 126, ['orchard', 'field', 'garden'], 12_840],
  ['1002', 6, '果园摘苹果直播', 4, 74, ['orchard'], 0],
  ['1002', 9, '年货节预热', 5, 0, [], 0],
  ['1002', 15, '带你看冷库和分拣线', 4, 38, [], 0],
  ['1002', 24, '新疆阿克苏产地直播：从枝头到你家一共要走多少公里', 6, 12, [], 960],
  ['1002', 33, '第一次开播，大家多关照', 4, 21, ['home'], 0],
  ['1006', 4, '源头工厂开仓，带你看一箱货怎么来', 4, 95, ['home'], 5_320],
]

/** The shopper's gifts, by room. */
const presents = {
  '冰糖心苹果专场，今天不赚钱交个朋友': ['玫瑰', '甜西瓜', '烟花'],
  '源头工厂开仓，带你看一箱货怎么来': ['烟花', '丰收季'],
  葡萄架下的丰收歌会: ['丰收季'],
}

const lines = (text: string) => text.trim().split('\n')

export function seedRooms(world: World, rooms: Rooms) {
  const now = Date.now()
  const { liveAccounts, users } = world
  const accountNamed = (name: string) => liveAccounts.all.find((account) => account.name === name)
  const crowd = liveAccounts.all.filter(({ type, user }) => !type && !user)

  /** Adds some viewers from the simulated accounts, with their watch time, gifts and likes. */
  function visit(room: Room, count: number, length: number, seed: number) {
    const random = numbersFrom(seed)
    const began = room.beganAt ?? now
    for (const [index, account] of crowd.slice(0, count).entries()) {
      const watched = random(20_000, length)
      const viewer: Viewer = {
        account,
        watched,
        at: began + random(0, length - watched),
        talks: index % 3 > 0,
      }
      room.viewers.set(account, viewer)
      if (index % 4 === 0) {
        const gift = gifts[random(0, 9)]!
        room.gifts.push({ gift, giver: account, quantity: random(1, 3), at: viewer.at + 5_000 })
      }
    }
    room.likes += random(count, count * 90) + room.earlier.viewers * 3
    room.shares += random(0, count * 2)
  }

  for (const [index, line] of lines(portalRooms).entries()) {
    const [title = '', author = '', film, shopId, state, people] = line.split(' | ')
    const owner = accountNamed(author)
    if (!owner) throw new Error(`There is no simulated account called ${author}`)
    const [emoji = ''] = title.split(' ')
    const sign = codePoints(emoji)
    const status = Number(state) as LiveRoomStatus
    const video = film as VideoName
    const cover = coverOf(video, picture.banner('', '', sign, index, 540, 720))
    const words = {
      name: title.slice(emoji.length + 1),
      description: '每晚八点，和你聊聊土地上的事',
      coverUrl: cover,
      bgUrl: coverOf(video, picture.banner('', '', sign, index, 750, 1334)),
      shareUrl: cover,
    }
    const hasEnded = status === roomStates.ended || status === roomStates.banned
    const beganAt = hasEnded ? now - (index + 1) * day : now - (index * 17 + 12) * minute
    const viewers = Number(people)
    const room = rooms.create(owner, words, {
      shopId,
      status,
      createdAt: (hasEnded ? beganAt : now - (status ? index : index + 10) * minute) - hour,
      startsAt:
        status === roomStates.announced ? Math.ceil(now / hour) * hour + (index - 5) * 2 * hour : undefined,
      beganAt: status ? beganAt : undefined,
      endedAt: hasEnded ? beganAt + 96 * minute : undefined,
      videos: status === roomStates.ended ? [videoFile(video)] : [],
      video: videoFile(video),
      earlier: { viewers, talkers: viewers >> 5, reservations: status ? 0 : 1286 * (index - 7) },
    })
    if (!hasEnded && status) room.explained = room.goods[index % 3]
    if (status) visit(room, 12, 40 * minute, index + 1)
  }

  const merchant = users.byId('1002')
  for (const [index, [ownerId, ago, name, status, length, videos, viewers]] of ownRooms.entries()) {
    const owner = users.byId(ownerId)
    if (!owner) continue
    const at = now - ago * day - 3 * hour
    const sign = picture.banner('', '', '1f34e', index, 540, 720)
    const cover = videos[0] ? coverOf(videos[0], sign) : sign
    const room = rooms.create(
      liveAccounts.of(owner),
      {
        name,
        coverUrl: cover,
        shareUrl: cover,
      },
      {
        status,
        createdAt: at - hour,
        startsAt: status === roomStates.cancelled ? at + day : undefined,
        beganAt: length ? at : undefined,
        endedAt: length ? at + length * minute + 27_000 : undefined,
        videos: videos.map((name) => videoFile(name)),
        earlier: { viewers, talkers: viewers >> 4, reservations: 0 },
      },
    )
    if (!length) continue
    visit(room, 16 - index * 2, length * minute, index + 50)
  }

  const shopper = users.byId('1001')
  for (const [name, names] of shopper ? Object.entries(presents) : []) {
    const room = rooms.all.find((each) => each.name === name)!
    for (const [index, gift] of names.map(giftNamed).entries()) {
      const given = {
        gift,
        giver: liveAccounts.of(shopper!),
        quantity: 1,
        at: room.beganAt! + (index + 9) * minute,
      }
      room.gifts.push(given)
      payGift(world, room, given)
    }
  }
  for (const room of rooms.all) if (room.endedAt) settle(world, room)
  if (merchant) seedWithdrawals(world.book, liveAccounts.of(merchant).id)
}

/** The merchant's withdrawals: age in days, share of the balance, and result. */
const withdrawals: [number, number, WithdrawalState, string?][] = [
  [31, 0.8, withdrawalStates.paid],
  [13, 0.5, withdrawalStates.refused, '收款银行卡状态异常，请联系发卡行后重新申请'],
  [12, 0.5, withdrawalStates.paid],
  [0.1, 0.2, withdrawalStates.inReview],
]

function seedWithdrawals(book: World['book'], owner: string) {
  for (const [ago, part, state, reason] of withdrawals) {
    const at = Date.now() - ago * day
    const amount = Math.floor(balanceOf(book.of(owner, 'liveIncome'), at).available * part)
    const withdrawal = book.withdraw({ owner, wallet: 'liveIncome', amount, at })
    if (typeof withdrawal === 'string') throw new Error(`Live income, ${ago} days ago: ${withdrawal}`)
    if (state !== withdrawalStates.inReview) decide(withdrawal, state, reason, at + hour)
  }
}
