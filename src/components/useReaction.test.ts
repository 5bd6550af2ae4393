import { expect, it } from 'vitest'
import { useReaction } from './useReaction'

it.each([
  ['accepted', 'before the change', { isLiked: false, likes: 7 }, { isLiked: true, likes: 8 }],
  ['accepted', 'after the change', { isLiked: true, likes: 8 }, { isLiked: true, likes: 8 }],
  ['refused', 'before the change', { isLiked: false, likes: 7 }, { isLiked: false, likes: 7 }],
])(
  'counts an %s like once when the row has reloaded with its state %s',
  async (result, _, reloaded, shown) => {
    const row = { isLiked: false, likes: 7 }
    const like = useReaction<typeof row>({
      id: () => 'video',
      isActive: ({ isLiked }) => isLiked,
      show: (video, isLiked) => Object.assign(video, { isLiked, likes: video.likes + (isLiked ? 1 : -1) }),
      async save(video) {
        Object.assign(video, reloaded)
        return result === 'accepted'
      },
    })
    await like(row)
    expect(row).toEqual(shown)
  },
)
