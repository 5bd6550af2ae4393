/** Writes the types of the tags that work on every page without an import. */
import { readdirSync, writeFileSync } from 'node:fs'

const folder = new URL('../src/components/', import.meta.url)
const pascal = (name) => name.replace(/(^|-)(\w)/g, (_, dash, letter) => letter.toUpperCase())

const lines = readdirSync(folder, { recursive: true })
  .filter((file) => file.endsWith('.vue'))
  .map(
    (file) =>
      `    ${pascal(file.split('/').at(-1).replace('.vue', ''))}: typeof import('./${file}')['default']`,
  )
  .sort()

writeFileSync(
  new URL('tags.d.ts', folder),
  `/** Written by tools/componentTags.mjs: every component of this folder by its tag, and those of the component library. */
type Vant = typeof import('vant')
type VantTags = { [Name in keyof Vant as \`Van\${Name}\`]: Vant[Name] }

declare module 'vue' {
  export interface GlobalComponents extends VantTags {
${lines.join('\n')}
  }
}

export {}
`,
)
