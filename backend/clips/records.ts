import { minute } from '../dates'
import type { LiveAccount } from '../records/liveAccounts'

/** A short video, from its publishing on. Who deletes it takes it out of all lists; messages about it keep it. */
export interface Clip {
  /** By which its author knows it, from the upload on. */
  id: string
  /** By which viewers know it, once it has been accepted. */
  clipId?: string
  author: LiveAccount
  /** Those published in the app have none. */
  title: string
  /** The words below it. */
  text: string
  address: string
  cover: string
  seconds: number
  bytes: number
  at: number
  review: 'waiting' | 'accepted' | 'refused'
  /** When the office has decided, or will. */
  reviewedAt: number
  /** Why it was refused. */
  reason: string
  zone?: Zone
  series?: Series
  /** Who likes it since when, the latest last. */
  likes: { who: LiveAccount; at: number }[]
  comments: Comment[]
  watches: number
  shares: number
  /** Likes of people of whom nothing else is known. */
  earlierLikes: number
}

export interface Zone {
  id: string
  name: string
  /** 1: its clips show one by one, 2: in two columns. */
  showType: 1 | 2
  /** Words by which a clip belongs there. */
  words: RegExp
}

/** Clips in an order. */
export interface Series {
  id: string
  name: string
  episodes: Clip[]
}

export interface Comment {
  id: string
  clip: Clip
  /** Of a reply: the comment under which it stands. */
  under?: Comment
  author: LiveAccount
  text: string
  at: number
}

/** What somebody is told about a clip of his, or about a comment that was answered. */
export interface Message {
  id: string
  to: LiveAccount
  clip: Clip
  at: number
  isRead: boolean
  /** A review says what the office has decided: as it stood then. */
  about: { kind: 'like'; by: LiveAccount } | { kind: 'comment'; comment: Comment } | Review
}
type Review = { kind: 'review'; accepted: boolean; reason: string }

export type NewClip = Pick<Clip, 'text' | 'address' | 'cover' | 'seconds' | 'bytes'>

export type Clips = ReturnType<typeof createClips>

/** How long the office takes for a clip. */
const reviewTime = minute / 3

export function createClips() {
  /** The latest first. */
  const all: Clip[] = []
  const zones: Zone[] = []
  const series: Series[] = []
  /** The latest first. */
  const messages: Message[] = []
  /** What somebody has watched in the player, the latest first. */
  const watched = new Map<LiveAccount, { clip: Clip; at: number }[]>()
  let last = 60_000
  const newId = (letter: string) => `${letter}${++last}`

  function tell(to: LiveAccount, clip: Clip, about: Message['about'], at: number) {
    // The portal's own people read nothing.
    if (!to.user) return
    if ('by' in about ? about.by === to : 'comment' in about && about.comment.author === to) return
    messages.unshift({ id: newId('M'), to, clip, at, isRead: false, about })
  }
  function review(clip: Clip, reason: string, at: number) {
    const accepted = !reason
    Object.assign(clip, { reason, review: accepted ? 'accepted' : 'refused', reviewedAt: at })
    tell(clip.author, clip, { kind: 'review', accepted, reason }, at)
  }

  const clips = {
    all,
    zones,
    series,
    messages,

    /** Those that everybody can see. */
    accepted: () => all.filter((clip) => clip.review === 'accepted'),
    /** By either of its ids, as long as it is there. */
    byId: (id: unknown) => all.find((clip) => clip.id === id || (clip.clipId && clip.clipId === id)),
    by: (author: LiveAccount) => all.filter((clip) => clip.author === author),

    /** The same file is published once, however often it is asked for. */
    publish(author: LiveAccount, clip: NewClip, at = Date.now()) {
      const known = all.find((each) => each.author === author && each.address === clip.address)
      if (known) return known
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
        ...{ likes: [], comments: [], watches: 0, shares: 0, earlierLikes: 0 },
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
      const knows = messages.some(({ clip: of, about }) => of === clip && 'by' in about && about.by === by)
      if (!knows) tell(clip.author, clip, { kind: 'like', by }, at)
    },
    unlike(clip: Clip, by: LiveAccount) {
      clip.likes = clip.likes.filter(({ who }) => who !== by)
    },
    /** The latest like first. */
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
      tell(answered, comment.clip, { kind: 'comment', comment: made }, at)
      return made
    },

    watchedBy: (account: LiveAccount) =>
      (watched.get(account) ?? []).filter(({ clip }) => all.includes(clip)),
    /** In the player: this keeps it in his history. */
    watch(clip: Clip, account: LiveAccount, at = Date.now()) {
      const others = (watched.get(account) ?? []).filter((each) => each.clip !== clip)
      watched.set(account, [{ clip, at }, ...others])
    },
    forgetWatched: (account: LiveAccount) => watched.delete(account),
  }

  return clips
}
