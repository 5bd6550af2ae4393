import { dirname } from 'node:path'
import { expect, it } from 'vitest'
import { builtPages, tourOf } from './tour'

it('covers every folder that has a page', () => {
  const forgotten = new Set(builtPages.map(dirname).filter((folder) => !tourOf(folder)))
  const missing = [...forgotten].map((folder) => `${folder}/tour.test.ts`)
  expect(missing, "Write it, like src/pages_news/tour.test.ts: tour({ index: 'shopper' })").toEqual([])
})
