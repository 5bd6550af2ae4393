import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const read = (path: string) => readFileSync(path, 'utf8')

/** Paths in a guide, such as `src/common/store.ts` and `src/common/sending/`. */
const pathsIn = (text: string) =>
  [...text.matchAll(/`((?:src|backend|docs|e2e|tests|tools|scripts)\/[\w/.-]+)`/g)].map(([, path]) => path!)

it('names only existing files', () => {
  const guides = ['README.md', ...readdirSync('docs').map((name) => `docs/${name}`)]
  const named = guides.filter((guide) => guide.endsWith('.md')).flatMap((guide) => pathsIn(read(guide)))
  expect(named.filter((path) => !existsSync(path))).toEqual([])
})

it('shows existing code in the guide for new pages', () => {
  const path = 'docs/add-a-page.md'
  const guide = read(path)
  const withoutLayout = (code: string) => code.replace(/\s+/g, ' ').trim()
  const sources = pathsIn(guide).filter((source) => /\.(ts|vue)$/.test(source))
  const code = sources.map((source) => withoutLayout(read(source))).join('\n')
  const shown = [...guide.matchAll(/```\w+\n([^]+?)```/g)].map(([, text]) => text!)
  const outdated = shown.filter(
    (text) => !text.includes("from 'vitest'") && !code.includes(withoutLayout(text)),
  )
  expect(outdated, `${path} shows code that is not in the files it names`).toEqual([])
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
