import { beforeEach, expect, it, vi } from 'vitest'
import { openStorage, readStored, removeStored, store, storedKeys } from './storage'

/** Another tab stores a value. Its event arrives later. */
function storeElsewhere(key: string, value: unknown) {
  localStorage.setItem(`mall.${key}`, JSON.stringify(value))
  return () => dispatchEvent(new StorageEvent('storage', { key: `mall.${key}` }))
}

beforeEach(async () => {
  localStorage.clear()
  await openStorage()
})

it('shares values with other tabs at once', () => {
  store('payments', { a: 1 })
  storeElsewhere('payments', { a: 1, b: 2 })
  store('payments', { ...(readStored('payments') as object), c: 3 })
  expect(readStored('payments')).toEqual({ a: 1, b: 2, c: 3 })
  storeElsewhere('draftList', {})
  expect(storedKeys().sort()).toEqual(['draftList', 'payments'])
  localStorage.removeItem('mall.payments')
  expect(readStored('payments')).toBe('')
})

it('keeps a value that does not fit into the storage, until another tab stores one', () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  store('drafts', 'old')
  vi.stubGlobal('localStorage', {
    setItem() {
      throw new DOMException('It is full', 'QuotaExceededError')
    },
  })
  expect(store('drafts', 'new')).toBe(false)
  vi.unstubAllGlobals()
  expect([readStored('drafts'), localStorage.getItem('mall.drafts')]).toEqual(['new', '"old"'])
  storeElsewhere('drafts', 'newest')()
  expect(readStored('drafts')).toBe('newest')
  removeStored('drafts')
  expect(storedKeys()).toEqual([])
})

it('ignores what other programs have stored at the same address', () => {
  localStorage.setItem('mall.token', 'no JSON')
  localStorage.setItem('other', '1')
  expect([readStored('token'), readStored('other')]).toEqual(['', ''])
})
