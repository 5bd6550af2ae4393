import { shallowRef } from 'vue'
import { onShow, removeFiles, saveFile, savedAt, storedKeys } from '@/kit'
import { eventBus, useEvent } from '@/common/eventBus'
import { liveAccount } from '@/common/signIn/liveAccount'
import { getStored, setStored } from '@/common/stored'

/** A video that somebody is about to publish. */
export interface MadeVideo {
  /** Of the draft that it is, or becomes. */
  id: string
  /** On this phone: see `pathOf`. */
  videoUrl: string
  /** A picture that he has chosen for it. */
  coverUrl: string
  introduce: string
  /** Its first picture, as a data URL. */
  videoFrameUrl: string
  /** In bytes, and whole seconds. */
  size: number
  duration: number
  /** Where the storage has it already, though nobody knows whether it has been published. */
  address?: string
  /** The app keeps it until it has been published; its maker has not asked for a draft. */
  untilPublished?: boolean
}

export interface VideoDraft extends MadeVideo {
  /** When it was last saved, in ms since 1970. */
  time: number
}

type DraftKey = `${string}draftList`

declare module '@/common/stored' {
  interface Stored {
    /** Videos that a live account has not published yet, by their id; its own id begins the key. */
    [drafts: DraftKey]: Record<string, VideoDraft>
  }
}

declare module '@/common/eventBus' {
  interface AppEvents {
    /** Drafts of videos have been saved or deleted. */
    videoDraftsChanged: void
  }
}

const most = 99
const day = 86_400_000
const year = 365 * day

const keyOf = (accountId = ''): DraftKey => `${accountId}draftList`
const draftsIn = (key: DraftKey) => Object.values(getStored(key) || {})
const isDraftKey = (key: string): key is DraftKey => key.endsWith('draftList')

/** Removes videos that the app has kept, but for those in somebody's drafts. */
function tidyVideos(which: (saved: string) => boolean) {
  const kept = new Set(
    storedKeys()
      .filter(isDraftKey)
      .flatMap(draftsIn)
      .map(({ videoUrl }) => videoUrl),
  )
  return removeFiles((saved) => !kept.has(saved) && which(saved))
}
/** Of videos that were given up when the app was killed, nobody knows any more. */
export const tidyOldVideos = () => tidyVideos((saved) => Date.now() - savedAt(saved) > day)

/** The videos that the user has not published yet. They stay on this phone, with their files. */
export function useVideoDrafts() {
  const storageName = keyOf(liveAccount()?.accountId)
  const draftList = shallowRef<VideoDraft[]>([])
  const isCurrent = ({ time }: VideoDraft) => Date.now() - time <= year

  function write(drafts: VideoDraft[]) {
    const isStored = setStored(storageName, Object.fromEntries(drafts.map((draft) => [draft.id, draft])))
    eventBus.emit('videoDraftsChanged')
    return isStored
  }
  function read() {
    draftList.value = draftsIn(storageName).filter(isCurrent)
  }
  onShow(read)
  useEvent('videoDraftsChanged', read)

  return {
    draftList,
    find: (draft: string) => draftsIn(storageName).find(({ id }) => id === draft),
    /** One that has been saved before keeps its place. Fails when the phone has no room for it. */
    async saveFile(video: MadeVideo) {
      const videoUrl = await saveFile(video.videoUrl)
      const draft: VideoDraft = { ...video, videoUrl, time: Date.now() }
      const former = draftsIn(storageName)
      const drafts = former.some(({ id }) => id === draft.id)
        ? former.map((each) => (each.id === draft.id ? draft : each))
        : [...former, draft]
      const latest = drafts
        .filter(({ untilPublished }) => !untilPublished)
        .sort((one, other) => other.time - one.time)
        .slice(0, most)
      const kept = drafts.filter((each) => each.untilPublished || (latest.includes(each) && isCurrent(each)))
      if (!write(kept)) throw new Error('The draft could not be stored')
      const gone = former.filter(({ videoUrl }) => kept.every((each) => each.videoUrl !== videoUrl))
      await tidyVideos((saved) => gone.some(({ videoUrl }) => videoUrl === saved))
      return draft
    },
    async deleteDraft(ids: string[]) {
      const former = draftsIn(storageName)
      const gone = former.filter(({ id }) => ids.includes(id))
      write(former.filter((draft) => !gone.includes(draft)))
      await tidyVideos((saved) => gone.some(({ videoUrl }) => videoUrl === saved))
    },
  }
}
