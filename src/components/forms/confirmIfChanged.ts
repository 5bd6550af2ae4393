import { modal, toast, type Page } from '@/kit'
import { noResponseText } from '@/common/reply'
import type { PageRecord } from '../useRecord'

/**
 * Reloads a record before the user's changes to it are saved, and asks them to confirm when it has changed in the
 * meantime, for instance on another phone. Resolves to whether to save. `changes` describes what is new in the record,
 * in a few words, and `title` names the kind of change. `isOptional`: the changes may be saved although the server
 * refuses to return the record.
 *
 *     const before = record.data
 *     const changes = () => (record.data?.price === before?.price ? '' : `价格现为${record.data?.price}`)
 *     if (!(await confirmIfChanged(page, record, changes))) return
 */
export async function confirmIfChanged(
  page: Page,
  record: PageRecord,
  changes: () => string,
  { title = '信息已有变化', isOptional = false } = {},
) {
  await record.load()
  if (isOptional && record.failed?.reason === 'refused') return true
  if (record.failed) {
    void toast(record.failed.message || noResponseText())
    return false
  }
  const content = changes()
  return (
    !content ||
    modal(page, {
      title,
      content: `${content}。是否继续？`,
      cancelText: '返回查看',
      confirmText: '继续提交',
    })
  )
}
