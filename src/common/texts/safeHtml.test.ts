import { expect, it } from 'vitest'
import { safeHtml } from './safeHtml'

it('returns the text synchronously once the sanitizer has loaded, so that the layout does not jump', async () => {
  await safeHtml('')
  expect(safeHtml('苹果')).toBe('苹果')
})
