import { expect, it } from 'vitest'
import { safeHtml } from './safeHtml'

it('cleans a text at once when the cleaner is there, so that what stands below it never jumps', async () => {
  await safeHtml('')
  expect(safeHtml('<p onclick="steal()">苹果<script>steal()</script></p>')).toBe('<p>苹果</p>')
})
