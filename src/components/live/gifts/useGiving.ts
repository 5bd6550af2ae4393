import { shallowReactive } from 'vue'
import { newIdempotencyKey, useSessionState } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { giftsApi, type LiveGift, type OwnedGift } from '@/common/api/gifts'
import type { EnteredRoom } from '@/common/api/liveRooms'
import type { GivenGift } from '@/common/api/roomMessages'
import { multiplyExact } from '@/common/numbers'
import { isKnownByName } from '@/common/anchorCentre'
import { dataOf, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { useFirePower } from '../../firePower/useFirePower'
import { useRecharge } from '../../firePower/useRecharge'
import { useRecord } from '../../useRecord'
import { useSubmit } from '../../useSubmit'
import { speaker } from '../room/speaker'

export type Giving = ReturnType<typeof useGiving>

/** Sends gifts to the anchor of a room, paid with fire power or taken from the viewer's backpack. */
export function useGiving(room: EnteredRoom, onGiven: (gift: GivenGift) => unknown) {
  const app = useApp()
  const api = useApi(giftsApi)
  const askFirePower = useFirePower()
  /**
   * Idempotency keys of gifts whose response was lost. A retry reuses the key, so that the gift is sent only once. A
   * key survives a reload, and also a refused retry, which does not reveal whether the first request succeeded.
   */
  const lost = useSessionState<Record<string, string | undefined>>(
    `gifts ${currentUser()?.userId} ${room.no}`,
    {},
  )

  function toRoom({ giftName, giftIco, giftAnimationIco }: LiveGift | OwnedGift) {
    const { ownerId, ownerName, no: roomNo, name: roomName = '' } = room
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
    const me = speaker()
    if (!me) return
    const giver = { userId: me.id, userName: me.name, userIco: me.avatar }
    onGiven({ ...giver, giftId, giftName, giftIco, giftAnimationIco, quantity: 1 })
  }

  let isKnown = false
  /** Whether the viewer's identity is verified. Starts the verification if not, also before a gift is paid for. */
  const mayGive = async () => (isKnown ||= await isKnownByName(app, 'viewer'))

  /** Resolves to the response data once the gift has been sent, otherwise to `undefined`. */
  async function once<Data extends object>(
    place: string,
    ask: (key: string) => Promise<ApiEnvelope<Data | null> | undefined>,
  ): Promise<Partial<Data> | undefined> {
    const earlier = lost.value[place]
    const key = earlier ?? newIdempotencyKey()
    lost.value = { ...lost.value, [place]: key }
    const reply = await ask(key)
    if (reply && (reply.success || !earlier)) lost.value = { ...lost.value, [place]: undefined }
    return reply?.success ? (reply.data ?? {}) : undefined
  }

  const gifts = useRecord(() => api.listGifts(), { emptyData: [] })
  const owned = useRecord(() => api.listOwnedGifts(), { emptyData: [] })

  const giving = shallowReactive({
    gifts,
    owned,
    /** In whole units of fire power. `undefined` until loaded. */
    balance: undefined as number | undefined,
    load: () => Promise.all([gifts.load(), owned.load(), giving.loadBalance()]),
    async loadBalance() {
      const wallet = await dataOf(askFirePower())
      if (wallet !== undefined) giving.balance = wallet?.walletBalance ?? 0
    },
  })

  const give = useSubmit(async (gift: LiveGift) => {
    if (!(await mayGive())) return
    const { id: giftId, giftFirepower } = gift
    const wish = { ...toRoom(gift), giftId, giftFirepower, ownerPhoto: room.ownerPhoto }
    const answer = await once(`gift ${giftId}`, (key) => api.giveGift(wish, key))
    if (!answer) return
    giving.balance = answer.firepowerBalance
    if (giving.balance === undefined) void giving.loadBalance()
    tell(giftId, gift)
  })

  const giveOwned = useSubmit(async (gift: OwnedGift) => {
    if (!(await mayGive())) return
    const { giftId, unitFirePower: giftFirepower } = gift
    const answer = await once(`owned ${giftId}`, (key) =>
      api.giveOwnedGift({ ...toRoom(gift), giftId, giftFirepower }, key),
    )
    if (!answer) return
    void owned.load()
    tell(giftId, gift)
  })

  return Object.assign(giving, {
    mayGive,
    give,
    giveOwned,
    recharge: useRecharge(1, giving.loadBalance),
    /** Whether the balance covers the gift. Assumed while the balance is unknown: the server decides then. */
    affords: ({ giftFirepower }: LiveGift) =>
      giving.balance === undefined || giftFirepower <= multiplyExact(giving.balance, 100),
  })
}
