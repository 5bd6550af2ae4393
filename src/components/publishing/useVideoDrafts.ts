import { shallowRef } from 'vue'
import { onShow, removeFiles, saveFile, savedAt, sizeOfFiles, storedKeys } from '@/kit'
import { day } from '@/common/dates'
import { eventBus, useEvent } from '@/common/eventBus'
import { liveAccount } from '@/common/signIn/liveAccount'
import { currentUser } from '@/common/signIn/user'
import { dropStored, getStored, setStored } from '@/common/stored'

/** A video that is being published. */
export interface UnpublishedVideo {
  /** Id of its draft, also before the draft is saved. */
  id: string
  /** Path on this phone: see `pathOf`. */
  videoUrl: string
  /** Cover selected by the user. */
  coverUrl: string
  introduce: string
  /** The first frame, as a data URL. */
  videoFrameUrl: string
  /** Size in bytes, duration in whole seconds. */
  size: number
  duration: number
  /** Address of the uploaded file. Set when it is unclear whether the video has been published. */
  address?: string
}

export interface VideoDraft extends UnpublishedVideo {
  /** The user of the mall, since the live account's id in the key is not always known. */
  userId?: string
  /** Saved by the app until the video has been published, not by the user. */
  untilPublished?: boolean
  /** When it was last saved, in ms since 1970. */
  time: number
}

type DraftKey = `${string}draftList`

declare module '@/common/stored' {
  interface Stored {
    /** Unpublished videos of a live account, by draft id. The key begins with the account's id. */
    [drafts: DraftKey]: Record<string, VideoDraft>
  }
}

declare module '@/common/eventBus' {
  interface AppEvents {
    /** Video drafts have been saved or deleted. */
    videoDraftsChanged: void
  }
}

/** Ids of the videos whose publication has been requested. Deleting their drafts would no longer prevent it. */
export const submittedVideos = new Set<string>()

const maxDrafts = 99
const year = 365 * day

const keyOf = (accountId = ''): DraftKey => `${accountId}draftList`
const draftsIn = (key: DraftKey) => Object.values(getStored(key) || {})
const isDraftKey = (key: string): key is DraftKey => key.endsWith('draftList')

/** Returns a test for stored videos that no draft contains. */
function unusedVideos() {
  let used: Set<string> | undefined
  return (saved: string) => {
    // Read after the files have been listed: another tab may have saved a draft just before.
    const drafts = () => storedKeys().filter(isDraftKey).flatMap(draftsIn)
    used ??= new Set(drafts().map(({ videoUrl }) => videoUrl))
    return !used.has(saved)
  }
}
/** In bytes. */
export const unusedVideosSize = () => sizeOfFiles(unusedVideos())

/** Removes stored videos that match `which`, except those in drafts. */
export function removeVideos(which: (saved: string) => boolean = () => true) {
  const isUnused = unusedVideos()
  return removeFiles((saved) => isUnused(saved) && which(saved))
}
/** Removes videos that were left behind when the app was killed. */
export const removeAbandonedVideos = () => removeVideos((saved) => Date.now() - savedAt(saved) > day)

/** Deletes all drafts of a user, with their files. */
export async function deleteDraftsOf(userId: string) {
  const keys = storedKeys().filter(isDraftKey)
  dropStored(...keys.filter((key) => draftsIn(key).some((draft) => draft.userId === userId)))
  await removeVideos()
}

/** The user's unpublished videos. They are stored on this phone, with their files. */
export function useVideoDrafts() {
  const storageName = keyOf(liveAccount()?.accountId)
  // Another user may have signed in by the time an upload ends.
  const userId = currentUser()?.userId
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
    /** Saves a new draft or updates an existing one. Throws when the phone has no space left. */
    async saveFile(video: UnpublishedVideo, untilPublished = false) {
      const videoUrl = await saveFile(video.videoUrl)
      const draft: VideoDraft = { ...video, videoUrl, userId, untilPublished, time: Date.now() }
      const former = draftsIn(storageName)
      const drafts = former.some(({ id }) => id === draft.id)
        ? former.map((each) => (each.id === draft.id ? draft : each))
        : [...former, draft]
      const latest = drafts
        .filter(({ untilPublished }) => !untilPublished)
        .sort((one, other) => other.time - one.time)
        .slice(0, maxDrafts)
      const kept = drafts.filter((each) => each.untilPublished || (latest.includes(each) && isCurrent(each)))
      if (!write(kept)) throw new Error('The draft could not be stored')
      const gone = former.filter(({ videoUrl }) => kept.every((each) => each.videoUrl !== videoUrl))
      await removeVideos((saved) => gone.some(({ videoUrl }) => videoUrl === saved))
      return draft
    },
    async deleteDraft(ids: string[]) {
      const former = draftsIn(storageName)
      const gone = former.filter(({ id }) => ids.includes(id))
      write(former.filter((draft) => !gone.includes(draft)))
      await removeVideos((saved) => gone.some(({ videoUrl }) => videoUrl === saved))
    },
  }
}
