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
import { roomProfile } from '../room/roomProfile'

export type Giving = ReturnType<typeof useGiving>

/** Sends gifts to the anchor of a room, paid with fire power or taken from the viewer's backpack. */
export function useGiving(room: EnteredRoom, onGiven: (gift: GivenGift) => unknown) {
  const app = useApp()
  const api = useApi(giftsApi)
  const loadFirePower = useFirePower()
  /**
   * Idempotency keys of gifts whose response was lost. A retry reuses the key, so that the gift is sent only once. A
   * key survives a reload, and also a refused retry, which does not reveal whether the first request succeeded.
   */
  const pendingKeys = useSessionState<Record<string, string | undefined>>(
    `gifts ${currentUser()?.userId} ${room.no}`,
    {},
  )

  function giftFields({ giftName, giftIco, giftAnimationIco }: LiveGift | OwnedGift) {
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

  function showOwnGift(giftId: string, { giftName, giftIco, giftAnimationIco }: LiveGift | OwnedGift) {
    const me = roomProfile()
    if (!me) return
    const giver = { userId: me.id, userName: me.name, userIco: me.avatar }
    onGiven({ ...giver, giftId, giftName, giftIco, giftAnimationIco, quantity: 1 })
  }

  let isVerified = false
  /** Whether the viewer's identity is verified. Starts the verification if not, also before a gift is paid for. */
  const verifyIdentity = async () => (isVerified ||= await isKnownByName(app, 'viewer'))

  /** Resolves to the response data once the gift has been sent, otherwise to `undefined`. */
  async function sendOnce<Data extends object>(
    place: string,
    request: (key: string) => Promise<ApiEnvelope<Data | null> | undefined>,
  ): Promise<Partial<Data> | undefined> {
    const previousKey = pendingKeys.value[place]
    const key = previousKey ?? newIdempotencyKey()
    pendingKeys.value = { ...pendingKeys.value, [place]: key }
    const reply = await request(key)
    if (reply && (reply.success || !previousKey))
      pendingKeys.value = { ...pendingKeys.value, [place]: undefined }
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
      const wallet = await dataOf(loadFirePower())
      if (wallet !== undefined) giving.balance = wallet?.walletBalance ?? 0
    },
  })

  const give = useSubmit(async (gift: LiveGift) => {
    if (!(await verifyIdentity())) return
    const { id: giftId, giftFirepower } = gift
    const params = { ...giftFields(gift), giftId, giftFirepower, ownerPhoto: room.ownerPhoto }
    const answer = await sendOnce(`gift ${giftId}`, (key) => api.giveGift(params, key))
    if (!answer) return
    giving.balance = answer.firepowerBalance
    if (giving.balance === undefined) void giving.loadBalance()
    showOwnGift(giftId, gift)
  })

  const giveOwned = useSubmit(async (gift: OwnedGift) => {
    if (!(await verifyIdentity())) return
    const { giftId, unitFirePower: giftFirepower } = gift
    const answer = await sendOnce(`owned ${giftId}`, (key) =>
      api.giveOwnedGift({ ...giftFields(gift), giftId, giftFirepower }, key),
    )
    if (!answer) return
    void owned.load()
    showOwnGift(giftId, gift)
  })

  return Object.assign(giving, {
    verifyIdentity,
    give,
    giveOwned,
    recharge: useRecharge(1, giving.loadBalance),
    /** Whether the balance covers the gift. Assumed while the balance is unknown: the server decides then. */
    affords: ({ giftFirepower }: LiveGift) =>
      giving.balance === undefined || giftFirepower <= multiplyExact(giving.balance, 100),
  })
}
