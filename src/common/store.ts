import { reactive } from 'vue'
import { sharedKeys } from './settings'
import { dropStored, getStored } from './stored'
import type { UserInfo } from './user'

export interface PushVideo {
  tempFilePath: string
  compressStatus: boolean
  duration: number
  size: number
}

/** What screens share while the app runs. What must outlive it stands in storage. */
const initialState = () => ({
  /** Parameters of a launch or a scanned code: of an invitation, `type` and `uid`. */
  wxminidata: {} as Record<string, string>,
  /** A request to the mall is running. True until the first has ended, so that pages begin with their loading view. */
  showLoading: true,
  login: false,
  user: {} as Partial<UserInfo> & Record<string, unknown>,
  messageKey: sharedKeys.messageKey,
  addSellerForm: {} as Record<string, unknown>,
  /** The goods being published. */
  publishGoodsForm: { goodsSpecFormat: [] } as Record<string, unknown>,
  /** The compressed video that waits to be published. */
  pushVideoInfo: { tempFilePath: '', compressStatus: true, duration: 0, size: 0 } as PushVideo,
  /** Lines in a franchise store's purchase cart. */
  shoppingCartsNumber: 0,
  /** The address chosen for an order. */
  detailedAddress: { id: '', province: '', city: '', county: '', detailed: '', name: '', phone: '' },
})

export type State = ReturnType<typeof initialState>
export type Store = ReturnType<typeof createStore>

/** Screens read `state` and change it through the functions beside it. */
export function createStore() {
  const state = reactive(initialState())
  let requests = 0

  return {
    state,

    /** Takes over the stored user, each time the app comes to the front. */
    setULogin(user: UserInfo) {
      state.user = user as State['user']
      state.login = true
    },
    /** After a sign-in has been stored. */
    login() {
      state.user = (getStored('userInfo') || {}) as State['user']
      state.login = getStored('isLogin') === true
    },
    mutationsLogin(user: State['user']) {
      state.user = user
      state.login = true
    },
    /** Forgets the user, in the store and on the phone, in every server's sign-in. */
    unLogin() {
      state.user = {}
      state.login = false
      dropStored(
        'isLogin',
        'token',
        'userInfo',
        'skuData',
        'promotionToken',
        'syToken',
        'userMealCouponInfo',
        'accessToken',
        'accountId',
      )
    },

    wxminidatafun(data: State['wxminidata']) {
      state.wxminidata = data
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
    setPushVideo(video: PushVideo) {
      state.pushVideoInfo = video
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
