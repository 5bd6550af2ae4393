/** The topic of an `<entry-grid>` entry, which determines its colour. */
export type EntryLook = 'goods' | 'orders' | 'money' | 'people' | 'documents'
