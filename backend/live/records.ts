import type { PinnedMessage } from '../../src/common/api/liveRooms'
import { isCurrent, roomStates, type LiveRoomStatus } from '../../src/common/roomStates'
import { picture } from '../pictures'
import type { Goods } from '../records/catalogue/goods'
import type { LiveAccount } from '../records/liveAccounts'
import type { World } from '../records/world'
import type { Gift } from './giftList'

/** A live room, from its announcement to its replay. */
export interface Room extends RoomTexts {
  id: string
  no: string
  owner: LiveAccount
  status: LiveRoomStatus
  createdAt: number
  /** The announced start. */
  startsAt?: number
  beganAt?: number
  endedAt?: number
  /** Recordings for the replay. */
  videos: string[]
  /** Plays instead of a camera, in rooms of simulated hosts. */
  video?: string
  /** Identifies the anchor's stream. */
  pushKey: string
  goods: ShelfGoods[]
  /** The goods item that the anchor is currently presenting. */
  explained?: ShelfGoods
  /** Whether the anchor's app has created the room's message group. */
  hasGroup?: boolean
  takesGifts: boolean
  gifts: GivenGift[]
  likes: number
  shares: number
  /** All users who have visited the room. */
  viewers: Map<LiveAccount, Viewer>
  /** Totals from before the stand-in was started. */
  earlier: { viewers: number; talkers: number; reservations: number }
  muted: LiveAccount[]
  /** Ids of the users who want a notification when the room starts. */
  reservations: Set<string>
  board?: PinnedMessage
}

/** Fields that the anchor can change. */
export interface RoomTexts {
  name: string
  description: string
  coverUrl: string
  bgUrl: string
  shareUrl: string
}

export interface ShelfGoods {
  id: string
  goods: Goods
}

export interface Viewer {
  account: LiveAccount
  /** Total watch time in ms, without the current visit, and the start of the current visit. */
  watched: number
  since?: number
  /** Time of the last visit. */
  at: number
  talks: boolean
  /** Whether the viewer has deleted the room from the watch history. */
  forgotten?: boolean
}

export interface GivenGift {
  gift: Gift
  giver: LiveAccount
  quantity: number
  at: number
}

/** Returns the worth of gifts, in hundredths of fire power. */
export const worthOf = (gifts: GivenGift[]) =>
  gifts.reduce((worth, { gift, quantity }) => worth + gift.price * quantity, 0)

export const viewersOf = ({ viewers, earlier }: Room) => viewers.size + earlier.viewers
/** Returns the total watch time in ms, including the current visit. */
export const watchedBy = ({ watched, since }: Viewer, now = Date.now()) =>
  watched + (since === undefined ? 0 : now - since)

export type Rooms = ReturnType<typeof createRooms>

export function createRooms(world: World) {
  const all: Room[] = []
  const removed: Room[] = []
  let last = 880_100

  return {
    /** Newest first. */
    all,
    byNo: (no: unknown) => all.find((room) => room.no === String(no)),
    /** Also finds deleted rooms, since the books still refer to them. */
    byNoWithDeleted: (no: unknown) => [...all, ...removed].find((room) => room.no === String(no)),
    of: (owner: LiveAccount) => all.filter((room) => room.owner === owner),
    currentOf: (owner: LiveAccount) => all.find((room) => room.owner === owner && isCurrent(room.status)),
    /**
     * Creates a room with goods of the given shop, or of the anchor's own shop. If these are too few, a default shop is
     * used.
     */
    create(owner: LiveAccount, texts: Partial<RoomTexts>, { shopId, ...more }: NewRoom = {}) {
      const no = String(++last)
      const own = shelfOf(world, shopId ?? (owner.user && world.shops.ofOwner(owner.user.userId)?.id))
      const room: Room = {
        ...defaultTexts(owner),
        ...texts,
        id: `R${no}`,
        no,
        owner,
        status: roomStates.announced,
        createdAt: Date.now(),
        videos: [],
        pushKey: crypto.randomUUID().slice(0, 8),
        goods: (own.length > 2 ? own : shelfOf(world, '503')).map((goods, index) => ({
          id: `${no}${index + 1}`,
          goods,
        })),
        takesGifts: true,
        gifts: [],
        likes: 0,
        shares: 0,
        viewers: new Map(),
        earlier: { viewers: 0, talkers: 0, reservations: 0 },
        muted: [],
        reservations: new Set(),
        ...more,
      }
      all.unshift(room)
      all.sort((one, other) => other.createdAt - one.createdAt)
      return room
    },
    remove: (room: Room) => void removed.push(...all.splice(all.indexOf(room), 1)),
    viewer(room: Room, account: LiveAccount, now = Date.now()) {
      const viewer = room.viewers.get(account) ?? { account, watched: 0, at: now, talks: false }
      room.viewers.set(account, viewer)
      return viewer
    },
  }
}

type NewRoom = Partial<Omit<Room, keyof RoomTexts | 'id' | 'no' | 'owner'>> & { shopId?: string }

export const defaultTexts = ({ name, avatar }: LiveAccount): RoomTexts => ({
  name: `${name}的直播间`,
  description: '',
  coverUrl: avatar,
  bgUrl: picture.slide('', '', '1f4f9', 3),
  shareUrl: avatar,
})

/** Goods that are sold to all users for money. */
function shelfOf({ goods }: World, shopId: string | undefined) {
  return goods.all
    .filter((each) => each.shopId === shopId && each.state === 'selling' && each.productType === 0)
    .filter(({ forStores, franchise }) => !forStores && !franchise)
    .slice(0, 8)
}
