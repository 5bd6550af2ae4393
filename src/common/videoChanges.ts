import type { MallVideo } from './api/feed'
import { dropStored, getStored, setStored } from './stored'

declare module './stored' {
  interface Stored {
    /** Videos that were liked or shared outside the feed, to be updated there. */
    updataVideoList: MallVideo[]
  }
}

/** Stores the new state of a video for the feed. */
export function saveVideoChange(video: MallVideo) {
  const others = (getStored('updataVideoList') || []).filter(({ id }) => String(id) !== String(video.id))
  setStored('updataVideoList', [...others, video])
}

/** Returns the stored changes and removes them, since whatever the feed loads later is newer. */
export function takeVideoChanges() {
  const changed = getStored('updataVideoList') || []
  dropStored('updataVideoList')
  return changed
}
