import { shallowReactive } from 'vue'
import { newKey } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { giftsApi, type LiveGift, type OwnedGift } from '@/common/api/gifts'
import type { EnteredRoom } from '@/common/api/liveRooms'
import type { GivenGift } from '@/common/api/roomMessages'
import { isKnownByName } from '@/common/anchorCentre'
import { dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { liveAccount } from '@/common/signIn/liveAccount'
import { useFirePower } from '../firePower/useFirePower'
import { useRecharge } from '../firePower/useRecharge'
import { useSubmit } from '../useSubmit'

export type Giving = ReturnType<typeof useGiving>

/** Gives gifts to the anchor of a room, for fire power or out of the viewer's backpack. */
export function useGiving(room: EnteredRoom, onGiven: (gift: GivenGift) => unknown) {
  const app = useApp()
  const api = useApi(giftsApi)
  const askFirePower = useFirePower()
  /** What was asked for and has not been answered, by gift: asked again with its key, it is given once. */
  const unsure = new Map<string, string>()

  function toRoom({ giftName, giftIco, giftAnimationIco }: LiveGift | OwnedGift) {
    const { ownerId, ownerName, no: roomNo, name: roomName } = room
    return {
      giftName,
      giftIco,
      giftAnimationIco,
      quantity: 1,
      sourceType: 'app',
      ownerId,
      ownerName,
      roomNo,
      roomName,
    } as const
  }

  function tell(giftId: string, { giftName, giftIco, giftAnimationIco }: LiveGift | OwnedGift) {
    const me = liveAccount()
    if (!me) return
    const giver = { userId: me.accountId, userName: me.accountName, userIco: me.accountAvatar }
    onGiven({ ...giver, giftId, giftName, giftIco, giftAnimationIco, quantity: 1 })
  }

  let isKnown = false
  const mayGive = async () => (isKnown ||= await isKnownByName(app, 'viewer'))

  /** Gives the answer's data once the gift is given. */
  async function once<Data>(
    place: string,
    ask: (key: string) => Promise<{ success: boolean; data?: Data } | undefined>,
  ) {
    const key = unsure.get(place) ?? newKey()
    unsure.set(place, key)
    const reply = await ask(key)
    if (reply) unsure.delete(place)
    return reply?.success ? reply.data : undefined
  }

  const giving = shallowReactive({
    gifts: [] as LiveGift[],
    owned: [] as OwnedGift[],
    /** In whole units of fire power; nothing until it is known. */
    balance: undefined as number | undefined,
    async load() {
      const [gifts] = await Promise.all([dataOf(api.listGifts()), giving.loadBalance(), giving.loadOwned()])
      giving.gifts = gifts ?? giving.gifts
    },
    async loadBalance() {
      const wallet = await dataOf(askFirePower())
      giving.balance = wallet?.walletBalance ?? giving.balance
    },
    async loadOwned() {
      giving.owned = (await dataOf(api.listOwnedGifts())) ?? giving.owned
    },
  })

  const give = useSubmit(async (gift: LiveGift) => {
    if (!(await mayGive())) return
    const { id: giftId, giftFirepower } = gift
    const wish = { ...toRoom(gift), giftId, giftFirepower, ownerPhoto: room.ownerPhoto }
    const answer = await once(`gift ${giftId}`, (key) => api.giveGift(wish, key))
    if (!answer) return
    giving.balance = answer.firepowerBalance
    tell(giftId, gift)
  })

  const giveOwned = useSubmit(async (gift: OwnedGift) => {
    if (!(await mayGive())) return
    const { giftId, unitFirePower: giftFirepower } = gift
    const answer = await once(`owned ${giftId}`, (key) =>
      api.giveOwnedGift({ ...toRoom(gift), giftId, giftFirepower }, key),
    )
    if (!answer) return
    const left = answer.giftNumber
    giving.owned = giving.owned
      .map((each) => (each.giftId === giftId ? { ...each, quantity: left } : each))
      .filter(({ quantity, extGiftNo }) => quantity > 0 || extGiftNo)
    tell(giftId, gift)
  })

  return Object.assign(giving, {
    give,
    giveOwned,
    recharge: useRecharge(1, giving.loadBalance),
    /** Whether there is enough for it; as long as nobody knows, the portal decides. */
    affords: ({ giftFirepower }: LiveGift) =>
      giving.balance === undefined || giftFirepower <= giving.balance * 100,
  })
}
