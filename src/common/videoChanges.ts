import type { MallVideo } from './api/feed'
import { dropStored, getStored, setStored } from './stored'

declare module './stored' {
  interface Stored {
    /** Videos of the feed that were liked or shared on a page of their own, each once. */
    updataVideoList: MallVideo[]
  }
}

/** A page that shows a video of the feed tells what has become of it. */
export function saveVideoChange(video: MallVideo) {
  const others = (getStored('updataVideoList') || []).filter(({ id }) => String(id) !== String(video.id))
  setStored('updataVideoList', [...others, video])
}

/** The feed takes the changes over once: what it loads later is newer. */
export function takeVideoChanges() {
  const changed = getStored('updataVideoList') || []
  dropStored('updataVideoList')
  return changed
}
