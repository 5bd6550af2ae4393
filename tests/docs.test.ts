import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const read = (path: string) => readFileSync(path, 'utf8')

it('shows existing code in the guide for new pages', () => {
  const path = 'docs/add-a-page.md'
  const guide = read(path)
  const sources = [...guide.matchAll(/`((?:src|backend)\/[\w/]+\/notices\b[\w/]*\.(?:ts|vue))`/g)]
  const code = sources.map(([, source]) => read(source!)).join('\n')
  const shown = [...guide.matchAll(/```\w+\n([^]+?)```/g)].map(([, text]) => text!)
  const outdated = shown.filter((text) => !code.includes(text.trim()) && !text.startsWith('it('))
  expect(sources, `${path} names the three files that it shows code of`).toHaveLength(3)
  expect(outdated, `${path} shows code that has changed in ${sources.map(([, source]) => source)}`).toEqual(
    [],
  )
})

it('lists only existing components and hooks, and every component folder', () => {
  const list = read('docs/parts.md')
  const files = readdirSync('src/components', { recursive: true, encoding: 'utf8' }).map((file) =>
    file.replaceAll('\\', '/'),
  )
  const hooks = files.filter((file) => file.endsWith('.ts')).map((file) => read(`src/components/${file}`))
  const named = [...list.matchAll(/<((?!van-)[a-z]+-[a-z-]+)|\b(use[A-Z]\w+)/g)]
  const gone = named.filter(([, tag, hook]) =>
    tag
      ? !files.some((file) => file.endsWith(`/${tag}.vue`))
      : !hooks.some((code) => new RegExp(`export (const|function) ${hook}\\b`).test(code)),
  )
  const unlisted = files.filter((file) => !file.includes('.') && !list.includes(`\`${file}/\``))
  expect(
    gone.map(([name]) => name),
    'docs/parts.md lists parts that no longer exist',
  ).toEqual([])
  expect(unlisted, 'docs/parts.md lacks folders of src/components').toEqual([])
})
