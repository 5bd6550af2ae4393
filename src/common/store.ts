import { reactive } from 'vue'
import {
  clearTabBarBadges,
  compressVideo,
  writeSessionState,
  nextPageId,
  readSessionState,
  removeStored,
} from '@/kit'
import type { GoodsForm } from './goods/goodsForm'
import { sharedKeys } from './settings'
import { getStored, personalKeys, setStored } from './stored'
import { currentUser, type UserInfo } from './signIn/user'

export interface PushVideo {
  /** Empty while the video is being compressed, and when it cannot be. */
  tempFilePath: string
  /** False when it cannot be compressed. */
  compressStatus: boolean
  /** In whole seconds. */
  duration: number
  /** Of the picked file, in bytes. */
  size: number
}

const noVideo: PushVideo = { tempFilePath: '', compressStatus: true, duration: 0, size: 0 }

/** What a user has begun, and goes on with on another page. */
const begun = () => ({
  addSellerForm: {} as Record<string, unknown>,
  /** The goods being published or changed: see `useGoodsForm`. */
  publishGoodsForm: {} as Record<string, GoodsForm>,
  /** The compressed video that waits to be published. */
  pushVideoInfo: noVideo,
  /** Lines in a franchise store's purchase cart. */
  shoppingCartsNumber: 0,
  /** The address chosen for an order. */
  detailedAddress: { id: '', province: '', city: '', county: '', detailed: '', name: '', phone: '' },
})

/** What screens share while the app runs. What must outlive it stands in storage. */
const initialState = () => ({
  ...begun(),
  /**
   * Parameters of a launch or a scanned code: of an invitation, `type` and `uid`. Phones drop the page of who reads the
   * SMS with his code: they outlive that.
   */
  wxminidata: (readSessionState('wxminidata') ?? {}) as Record<string, string>,
  /** A request to the mall is running. True until the first has ended, so that pages begin with their loading view. */
  showLoading: true,
  login: false,
  user: {} as Partial<UserInfo> & Record<string, unknown>,
  messageKey: sharedKeys.messageKey,
  /** When the next SMS code may be sent to a number, whichever page asks for it. */
  nextCodes: {} as Record<string, number>,
})

/** What ends with a sign-in, even if the same person signs in again. */
const ofTheSignIn = [
  'isLogin',
  'token',
  'userInfo',
  // Of the other servers
  'promotionToken',
  'syToken',
  'user',
  'userMealCouponInfo',
  'accessToken',
  'accountId',
  'geTvrelTokenUserInfoCacheTimeStamp',
  'anchorInfo',
  // Goods chosen for an order
  'skuData',
  'removeIdData',
  'orderedLines',
]

export type State = ReturnType<typeof initialState>
export type Store = ReturnType<typeof createStore>

/** Screens read `state` and change it through the functions beside it. */
export function createStore() {
  const state = reactive(initialState())
  let requests = 0

  /** Without one, none waits any more. */
  function setPushVideo(video: PushVideo = noVideo) {
    state.pushVideoInfo = { ...video }
    return state.pushVideoInfo
  }

  return {
    state,

    /** Takes over the stored user, each time the app comes to the front. */
    setULogin(user: UserInfo) {
      state.user = user as State['user']
      state.login = true
    },
    /** After a sign-in has been stored. */
    login() {
      state.user = (currentUser() ?? {}) as State['user']
      state.login = getStored('isLogin') === true
    },
    mutationsLogin(user: State['user']) {
      state.user = user
      state.login = true
    },
    /** Forgets the user, in the store and on the phone, in every server's sign-in. The rest waits for his return. */
    unLogin() {
      const user = currentUser()
      state.user = {}
      state.login = false
      ofTheSignIn.forEach(removeStored)
      if (user) setStored('former', { userId: user.userId, keys: personalKeys(), left: nextPageId() })
      clearTabBarBadges()
    },
    /** Who was signed in last does not return: nothing stays of what he has begun and stored. */
    forgetFormer() {
      const former = getStored('former')
      Object.assign(state, begun())
      if (!former) return
      former.keys.forEach(removeStored)
      setStored('former', { ...former, keys: [] })
    },

    wxminidatafun(data: State['wxminidata']) {
      state.wxminidata = data
      writeSessionState('wxminidata', data)
    },
    /** Sets the field that a dotted path names: "user.avatar". */
    save({ path, data }: { path: string; data: unknown }) {
      if (!path) throw new Error('need path')
      const steps = path.split('.')
      const last = steps.pop()!
      let record: Record<string, unknown> = state
      for (const step of steps) {
        if (!record[step]) throw new Error(`error path: ${step}`)
        record = record[step] as Record<string, unknown>
      }
      record[last] = data
    },
    delayNextCode(mobile: string, until: number) {
      state.nextCodes[mobile] = until
    },
    setPushVideo,
    /** Begins to compress a picked video; the publishing page waits for `pushVideoInfo`. */
    async compressVideopath({
      tempFilePath,
      duration,
      size,
    }: Pick<PushVideo, 'tempFilePath' | 'duration' | 'size'>) {
      const waiting = setPushVideo()
      const compressed = await compressVideo(tempFilePath).catch((error: unknown) => {
        console.error(error)
        return undefined
      })
      // Another video has been picked meanwhile.
      if (state.pushVideoInfo !== waiting) return
      setPushVideo(
        compressed
          ? { tempFilePath: compressed.path, compressStatus: true, duration: Math.floor(duration), size }
          : { ...noVideo, compressStatus: false },
      )
    },
    setShoppingCartsNumber(count: number) {
      state.shoppingCartsNumber = count
    },
    setDetailedAddress(address: State['detailedAddress']) {
      state.detailedAddress = address
    },

    /** Counts a running request; the function given back ends it. */
    beginRequest() {
      requests++
      state.showLoading = true
      return () => {
        requests--
        state.showLoading = requests > 0
      }
    },
  }
}
