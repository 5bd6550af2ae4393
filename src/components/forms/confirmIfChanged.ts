import { modal, toast } from '@/kit'
import { noResponseText } from '@/common/reply'
import type { PageRecord } from '../useRecord'

/**
 * Reloads a record before the user's changes to it are saved, and asks them to confirm when it has changed in the
 * meantime, for instance on another phone. Resolves to whether to save.
 *
 *     const changes = (before?: Goods) => (before?.price === record.data?.price ? '' : `现价${record.data?.price}`)
 *     if (!(await confirmIfChanged(record, changes))) return
 *
 * `changes` describes what has changed, in a few words.
 */
export async function confirmIfChanged<Data>(
  record: PageRecord<Data>,
  changes: (before: Data | undefined) => string,
) {
  const before = record.data
  await record.load()
  if (record.failed) {
    void toast(record.failed.message || noResponseText())
    return false
  }
  const content = changes(before)
  return !content || modal({ title: '信息已有变化', content: `${content}。是否继续？` })
}
