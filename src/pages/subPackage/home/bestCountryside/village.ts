import { extendOf, type ConfigItem } from '@/common/api/configItems'

export type Village = ReturnType<typeof readVillage>

/** Video and tags are part of the item's extended settings: `{"video": "…", "tag": "茶山,古村"}`. */
export function readVillage(item: ConfigItem) {
  const { video, tag } = extendOf(item) ?? {}
  return {
    name: item.name,
    about: item.content ?? '',
    picture: item.resource,
    video: typeof video === 'string' ? video : '',
    tags: typeof tag === 'string' && tag ? tag.split(',') : [],
  }
}
