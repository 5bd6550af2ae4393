import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const read = (path: string) => readFileSync(path, 'utf8')

it('shows how to add a page by code that is part of the app', () => {
  const guide = read('docs/add-a-page.md')
  const sources = [...guide.matchAll(/`((?:src|backend)\/[\w/]+\/notices\b[\w/]*\.(?:ts|vue))`/g)]
  const code = sources.map(([, path]) => read(path!)).join('\n')
  const shown = [...guide.matchAll(/```\w+\n([^]+?)```/g)].map(([, text]) => text!)
  const invented = shown.filter((text) => !code.includes(text.trim()) && !text.startsWith('it('))
  expect([sources.length, invented]).toEqual([3, []])
})
