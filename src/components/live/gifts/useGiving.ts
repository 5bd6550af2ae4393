import { shallowReactive } from 'vue'
import { toast, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { giftsApi, type LiveGift, type OwnedGift } from '@/common/api/gifts'
import type { EnteredRoom } from '@/common/api/liveRooms'
import type { GivenGift } from '@/common/api/roomMessages'
import { multiplyExact } from '@/common/numbers'
import { isKnownByName } from '@/common/anchorCentre'
import { dataOf } from '@/common/reply'
import { unansweredRequests, sendOnce } from '@/common/sending/sendOnce'
import { useApp } from '@/common/services'
import { useFirePower } from '../../firePower/useFirePower'
import { useRecharge } from '../../firePower/useRecharge'
import { useRecord } from '../../useRecord'
import { useSubmit } from '../../useSubmit'
import { roomProfile } from '../room/roomProfile'
import { giftRequest, ownedGiftRequest } from './giftRequests'

export type Giving = ReturnType<typeof useGiving>

/**
 * Sends gifts to the anchor of a room, paid with fire power or taken from the viewer's backpack. `refusal` returns why
 * this is not possible at the moment.
 */
export function useGiving(
  room: EnteredRoom,
  refusal: () => string | undefined,
  onGiven: (gift: GivenGift) => unknown,
) {
  const app = useApp()
  const page = usePage()
  const api = useApi(giftsApi)
  const loadFirePower = useFirePower()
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
    giving.lastGift = { ...giver, giftId, giftName, giftIco, giftAnimationIco, quantity: 1 }
    onGiven(giving.lastGift)
  }

  let isVerified = false
  /** Whether the viewer's identity is verified. Starts the verification if not, also before a gift is paid for. */
  const verifyIdentity = async () => (isVerified ||= await isKnownByName(app, 'viewer'))

  const gifts = useRecord(() => api.listGifts(), { emptyData: [] })
  const owned = useRecord(() => api.listOwnedGifts(), { emptyData: [] })

  const giving = shallowReactive({
    gifts,
    owned,
    /** In whole units of fire power. `undefined` until loaded. */
    balance: undefined as number | undefined,
    finishedRecharges: 0,
    /** The viewer's last gift. */
    lastGift: undefined as GivenGift | undefined,
    load: () => Promise.all([gifts.load(), owned.load(), giving.loadBalance()]),
    async loadBalance() {
      const wallet = await dataOf(loadFirePower())
      if (wallet !== undefined) giving.balance = wallet?.walletBalance ?? 0
    },
  })

  /** Whether the response to the same gift was lost. Giving it again first looks for the result. */
  const isUnanswered = (kind: 'gift' | 'owned gift', { giftName }: LiveGift | OwnedGift) =>
    unansweredRequests<{ giftName: string }>(kind).some(({ trace }) => trace.giftName === giftName)

  const give = useSubmit(async (gift: LiveGift) => {
    if (!(await verifyIdentity())) return
    const reason = refusal()
    if (reason && !isUnanswered('gift', gift)) return toast(reason)
    const { id: giftId, giftFirepower } = gift
    const request = { ...giftFields(gift), giftId, giftFirepower, ownerPhoto: room.ownerPhoto }
    await sendOnce({ ...giftRequest(app), page }, request, ({ data }) => {
      giving.balance = data?.firepowerBalance
      if (giving.balance === undefined) void giving.loadBalance()
      showOwnGift(giftId, gift)
    })
  })

  /** How many of a gift the viewer owns, by the last response. */
  const quantityOf = (id: string) => owned.data?.find(({ giftId }) => giftId === id)?.quantity ?? 0

  const giveOwned = useSubmit(async (gift: OwnedGift) => {
    if (!(await verifyIdentity())) return undefined
    const reason = refusal()
    if (reason && !isUnanswered('owned gift', gift)) return toast(reason)
    const { giftId, unitFirePower: giftFirepower } = gift
    await sendOnce(
      { ...ownedGiftRequest(app, { quantityOf, update: (gifts) => (owned.data = gifts) }), page },
      { ...giftFields(gift), giftId, giftFirepower },
      ({ data, isFound }) => {
        // The look-up of the lost response has already updated the number.
        const left = data?.giftNumber ?? quantityOf(giftId) - (isFound ? 0 : 1)
        owned.data = owned.data
          ?.map((each) => (each.giftId === giftId ? { ...each, quantity: left } : each))
          .filter((each) => each.quantity > 0)
        if (data?.giftNumber === undefined) void owned.load()
        showOwnGift(giftId, gift)
      },
    )
  })

  return Object.assign(giving, {
    refusal,
    verifyIdentity,
    give,
    giveOwned,
    recharge: useRecharge(1, giving.loadBalance, () => giving.finishedRecharges++),
    /**
     * Whether the balance covers the gift. Assumed while the balance is unknown, or when the response to the same gift
     * was lost, which may be paid already.
     */
    affords: (gift: LiveGift) =>
      giving.balance === undefined ||
      gift.giftFirepower <= multiplyExact(giving.balance, 100) ||
      isUnanswered('gift', gift),
  })
}
