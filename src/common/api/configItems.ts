import { readRecord } from '../readRecord'
import { json, mall } from './endpoint'

/** Content managed by the mall's staff: banners, menu entries, hotlines, articles. */
export interface ConfigItem {
  /** The code used to request the item. */
  appCode: string
  name: string
  /** A page path, phone numbers, a text or an article, depending on the code. */
  content: string
  /** The URL of a picture. */
  resource: string
  /** Further settings: a JSON object, or null. */
  extendField: string | null
  /** Set on items that are links. */
  type?: number
  skip?: string
  typeContent?: string
  description?: string
}

export const configApi = {
  listByCode: mall<ConfigItem[], { code: string[] }>('/api/common/listByCode', json),
}

/** Returns the further settings. Empty when they are missing or unreadable. */
export const extendOf = ({ extendField }: ConfigItem) => readRecord<Record<string, unknown>>(extendField)
