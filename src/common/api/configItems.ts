import { readRecord } from '../readRecord'
import { json, mall } from './endpoint'

/** What the mall's office sets without a new version of the app: banners, menu entries, hotlines, articles. */
export interface ConfigItem {
  /** The code that it is asked for by. */
  appCode: string
  name: string
  /** A page to open, phone numbers, a text or an article, as the code has it. */
  content: string
  /** A picture. */
  resource: string
  /** Further settings as the JSON text of a record, or nothing. */
  extendField: string | null
  /** Of an item that is a link. */
  type?: number
  skip?: string
  typeContent?: string
  description?: string
}

export const configApi = {
  listByCode: mall<ConfigItem[], { code: string[] }>('/api/common/listByCode', json),
}

/** The further settings; an item without readable ones has none. */
export const extendOf = ({ extendField }: ConfigItem) => readRecord<Record<string, unknown>>(extendField)
