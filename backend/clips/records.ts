import { minute } from '../dates'
import type { LiveAccount } from '../records/liveAccounts'

/** A clip, from its publication on. Deleted clips disappear from all lists, but messages still refer to them. */
export interface Clip {
  /** The id for the author, from the upload on. */
  id: string
  /** The id for viewers, from the approval on. */
  clipId?: string
  author: LiveAccount
  /** Empty for clips published in the app. */
  title: string
  /** The text below the title. */
  text: string
  address: string
  cover: string
  seconds: number
  bytes: number
  at: number
  review: 'waiting' | 'accepted' | 'refused'
  /** Time of the review, which may be in the future. */
  reviewedAt: number
  /** The reason of a refusal. */
  reason: string
  zone?: Zone
  series?: Series
  /** Accounts that like the clip, newest last. */
  likes: { who: LiveAccount; at: number }[]
  comments: Comment[]
  watches: number
  shares: number
  /** Number of likes without records. */
  earlierLikes: number
}

export interface Zone {
  id: string
  name: string
  /** Layout of the zone's clips: 1 one by one, 2 in two columns. */
  showType: 1 | 2
  /** Clips with one of these words belong to the zone. */
  words: RegExp
}

/** A numbered sequence of clips. */
export interface Series {
  id: string
  name: string
  episodes: Clip[]
}

export interface Comment {
  id: string
  clip: Clip
  /** The top-level comment to which this one is a reply. */
  under?: Comment
  author: LiveAccount
  text: string
  at: number
}

/** A notification about the user's clip, or about a reply to the user's comment. */
export interface Message {
  id: string
  to: LiveAccount
  clip: Clip
  at: number
  isRead: boolean
  /** A review keeps its result here, because the clip may be reviewed again. */
  about: { kind: 'like'; by: LiveAccount } | { kind: 'comment'; comment: Comment } | Review
}
type Review = { kind: 'review'; accepted: boolean; reason: string }

export type NewClip = Pick<Clip, 'text' | 'address' | 'cover' | 'seconds' | 'bytes'>

export type Clips = ReturnType<typeof createClips>

/** Duration of the simulated review. */
const reviewTime = minute / 3

export function createClips() {
  /** Newest first. */
  const all: Clip[] = []
  const zones: Zone[] = []
  const series: Series[] = []
  /** Newest first. */
  const messages: Message[] = []
  /** Watch histories of the player, newest first. */
  const watched = new Map<LiveAccount, { clip: Clip; at: number }[]>()
  let last = 60_000
  const newId = (letter: string) => `${letter}${++last}`

  function notify(to: LiveAccount, clip: Clip, about: Message['about'], at: number) {
    // Simulated accounts need no messages.
    if (!to.user) return
    if ('by' in about ? about.by === to : 'comment' in about && about.comment.author === to) return
    messages.unshift({ id: newId('M'), to, clip, at, isRead: false, about })
  }
  function review(clip: Clip, reason: string, at: number) {
    const accepted = !reason
    Object.assign(clip, { reason, review: accepted ? 'accepted' : 'refused', reviewedAt: at })
    notify(clip.author, clip, { kind: 'review', accepted, reason }, at)
  }

  const clips = {
    all,
    zones,
    series,
    messages,

    /** Returns the clips that all users can see. */
    accepted: () => all.filter((clip) => clip.review === 'accepted'),
    /** Finds a clip by either of its ids, unless it has been deleted. */
    byId: (id: unknown) => all.find((clip) => clip.id === id || (clip.clipId && clip.clipId === id)),
    by: (author: LiveAccount) => all.filter((clip) => clip.author === author),

    /** Publishes a clip. Repeated requests for the same file return the existing clip. */
    publish(author: LiveAccount, clip: NewClip, at = Date.now()) {
      const existing = all.find((each) => each.author === author && each.address === clip.address)
      if (existing) return existing
      const made: Clip = {
        ...{
          id: newId('P'),
          author,
          title: '',
          at,
          review: 'waiting',
          reviewedAt: at + reviewTime,
          reason: '',
        },
        likes: [],
        comments: [],
        watches: 0,
        shares: 0,
        earlierLikes: 0,
        ...clip,
      }
      all.unshift(made)
      return made
    },
    accept(clip: Clip, at = Date.now()) {
      clip.clipId ??= newId('V')
      clip.zone ??= zones.find(({ words }) => words.test(clip.title + clip.text)) ?? zones[0]
      review(clip, '', at)
    },
    refuse: (clip: Clip, reason: string, at = Date.now()) => review(clip, reason, at),
    remove(clip: Clip) {
      all.splice(all.indexOf(clip), 1)
      clip.series?.episodes.splice(clip.series.episodes.indexOf(clip), 1)
    },

    likesOf: ({ likes, earlierLikes }: Clip) => likes.length + earlierLikes,
    isLikedBy: ({ likes }: Clip, account: LiveAccount) => likes.some(({ who }) => who === account),
    like(clip: Clip, by: LiveAccount, at = Date.now()) {
      if (clips.isLikedBy(clip, by)) return
      clip.likes.push({ who: by, at })
      const isNotified = messages.some(
        ({ clip: of, about }) => of === clip && 'by' in about && about.by === by,
      )
      if (!isNotified) notify(clip.author, clip, { kind: 'like', by }, at)
    },
    unlike(clip: Clip, by: LiveAccount) {
      clip.likes = clip.likes.filter(({ who }) => who !== by)
    },
    /** Most recently liked first. */
    likedBy: (account: LiveAccount) =>
      clips
        .accepted()
        .flatMap((clip) => clip.likes.filter(({ who }) => who === account).map(({ at }) => ({ clip, at })))
        .sort((one, other) => other.at - one.at)
        .map(({ clip }) => clip),

    /** Notifies `answered`: the author of the clip, or of the comment that this one replies to. */
    comment(comment: Omit<Comment, 'id' | 'at'>, answered = comment.clip.author, at = Date.now()) {
      const made: Comment = { ...comment, id: newId('C'), at }
      comment.clip.comments.unshift(made)
      notify(answered, comment.clip, { kind: 'comment', comment: made }, at)
      return made
    },

    watchedBy: (account: LiveAccount) =>
      (watched.get(account) ?? []).filter(({ clip }) => all.includes(clip)),
    /** Adds a clip to the account's watch history. */
    watch(clip: Clip, account: LiveAccount, at = Date.now()) {
      const others = (watched.get(account) ?? []).filter((each) => each.clip !== clip)
      watched.set(account, [{ clip, at }, ...others])
    },
    forgetWatched: (account: LiveAccount) => watched.delete(account),
  }

  return clips
}
