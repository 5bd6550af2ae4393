import { expect, it } from 'vitest'
import { safeHtml } from './safeHtml'

it('gives a text at once when its cleaner is there, so that what stands below it never jumps', async () => {
  await safeHtml('')
  expect(safeHtml('苹果')).toBe('苹果')
})
