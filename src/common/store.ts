import { markRaw, reactive } from 'vue'
import {
  clearTabBarBadges,
  compressVideo,
  writeSessionState,
  nextPageId,
  readSessionState,
  removeStored,
} from '@/kit'
import type { ClosedForm } from './formPictures'
import { sharedKeys } from './settings'
import { getStored, personalKeys, setStored, signInKeys, type Stored } from './stored'
import { setTabOwner } from './signIn/tabs'
import { currentUser, type UserInfo } from './signIn/user'

export interface PushVideo {
  /** Empty while the video is being compressed, and after a failure. */
  tempFilePath: string
  /** False after the compression has failed. */
  compressStatus: boolean
  /** In whole seconds. */
  duration: number
  /** Size of the picked file in bytes. */
  size: number
}

const noVideo: PushVideo = { tempFilePath: '', compressStatus: true, duration: 0, size: 0 }

/** Data that a user enters on one page and continues with on another. */
const emptyInput = () => ({
  /** Initial values for the form in which merchants apply for a shop. */
  addSellerForm: {} as Record<string, unknown>,
  /** Goods being published or edited: see `useGoodsForm`. */
  publishGoodsForm: {} as Stored['publishGoodsForm'],
  /** Closed forms with pictures that are still uploading or have failed, by stored field: see `usePictures`. */
  closedForms: markRaw(new Map<string, ClosedForm>()),
  /** The compressed video to publish. */
  pushVideoInfo: noVideo,
  /** Number of lines in a franchise store's purchase cart. */
  shoppingCartsNumber: 0,
  /** The address selected for an order. */
  detailedAddress: { id: '', province: '', city: '', county: '', detailed: '', name: '', phone: '' },
})

/** State shared by screens while the app runs. Anything that must survive a restart is in storage. */
const initialState = () => ({
  ...emptyInput(),
  /**
   * Parameters from the app's start or a scanned code; `type` and `uid` for an invitation. They survive a reload, since
   * phones may unload the page while the user reads an SMS code.
   */
  wxminidata: (readSessionState('wxminidata') ?? {}) as Record<string, string>,
  /** Whether a request to the mall is running. Starts as true, so that pages start with their loading view. */
  showLoading: true,
  login: false,
  user: {} as Partial<UserInfo> & Record<string, unknown>,
  messageKey: sharedKeys.messageKey,
  /** Seconds until the next SMS code can be sent to a number, shared by all pages. */
  nextCodes: {} as Record<string, number>,
})

/** Goods selected for an order, removed with every sign-out. */
const selectedGoodsKeys = ['skuData', 'removeIdData', 'orderedLines']

export type State = ReturnType<typeof initialState>
export type Store = ReturnType<typeof createStore>

/** The app's shared state, which only changes through these functions. */
export function createStore() {
  const state = reactive(initialState())
  let requests = 0

  /** Without an argument, removes the current video. */
  function setPushVideo(video: PushVideo = noVideo) {
    state.pushVideoInfo = { ...video }
    return state.pushVideoInfo
  }

  return {
    state,

    /** Sets the signed-in user. */
    setULogin(user: UserInfo) {
      state.user = user as State['user']
      state.login = true
    },
    /** Reads the signed-in user from the phone's storage. */
    login() {
      state.user = (currentUser() ?? {}) as State['user']
      state.login = getStored('isLogin') === true
      setTabOwner()
    },
    /** Same as `setULogin`, for the record of another server. */
    mutationsLogin(user: State['user']) {
      state.user = user
      state.login = true
    },
    /**
     * Removes the user's sign-ins at all servers, from the store and the phone. Other data is kept for their return.
     * Goods selected by a guest are kept too, since guests sign in to order them.
     */
    unLogin() {
      const user = currentUser()
      state.user = {}
      state.login = false
      if (user) {
        // Removed first: goods that a guest selects later do not belong to the former user.
        selectedGoodsKeys.forEach(removeStored)
        // Stored before the sign-in is removed: otherwise, other tabs would take the user for signed out.
        setStored('former', { userId: user.userId, keys: personalKeys(), left: nextPageId() })
      }
      signInKeys.forEach(removeStored)
      clearTabBarBadges()
    },
    /** Removes all data of the previous user, who has signed out or was replaced by another one. */
    forgetFormer() {
      const previous = getStored('former')
      Object.assign(state, emptyInput())
      if (previous) [...previous.keys, 'former'].forEach(removeStored)
      setTabOwner(previous ? previous.left : undefined)
    },

    wxminidatafun(data: State['wxminidata']) {
      state.wxminidata = data
      writeSessionState('wxminidata', data)
    },
    /** Sets the field at a dotted path: "user.avatar". */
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
    /** Counts seconds instead of reading the clock, which the user may correct in the meantime. */
    delayNextCode(mobile: string) {
      state.nextCodes[mobile] = 60
      const timer = setInterval(() => {
        if (!--state.nextCodes[mobile]!) clearInterval(timer)
      }, 1000)
    },
    setPushVideo,
    /** Starts to compress a picked video. The publishing page waits for `pushVideoInfo`. */
    async compressVideopath({
      tempFilePath,
      duration,
      size,
    }: Pick<PushVideo, 'tempFilePath' | 'duration' | 'size'>) {
      const waiting = setPushVideo()
      const compressed = await compressVideo(tempFilePath, size).catch((error: unknown) => {
        console.error(error)
        return undefined
      })
      // Another video has been picked in the meantime.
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

    /** Counts a running request. Returns a function that ends it. */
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
