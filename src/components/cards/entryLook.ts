/** What an entry of an `<entry-grid>` is about. */
export type EntryLook = 'goods' | 'orders' | 'money' | 'people' | 'papers'
