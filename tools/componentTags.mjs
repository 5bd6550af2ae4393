/** Writes the types of the tags that work on every page without an import: shared components and icons. */
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'

const source = new URL('../src/', import.meta.url)
const folder = new URL('components/', source)
const pascal = (name) => name.replace(/(^|-)(\w)/g, (_, dash, letter) => letter.toUpperCase())

const components = readdirSync(folder, { recursive: true })
  .filter((file) => file.endsWith('.vue'))
  .map((file) => file.replaceAll('\\', '/'))
  .map(
    (file) =>
      `    ${pascal(file.split('/').at(-1).replace('.vue', ''))}: typeof import('./${file}')['default']`,
  )
  .sort()

// Only the icons in use: all 9,000 would double the time of the type check. Misspelt names are left out, so that the
// type check reports them.
const iconFile = new URL('../node_modules/@iconify-json/ph/icons.json', import.meta.url)
const { icons } = JSON.parse(readFileSync(iconFile, 'utf8'))
const tagNames = readdirSync(source, { recursive: true })
  .filter((file) => file.endsWith('.vue'))
  .flatMap((file) => readFileSync(new URL(file, source), 'utf8').match(/(?<=<i-ph-)[\w-]+/g) ?? [])
const iconNames = [...new Set(tagNames)]
  .filter((name) => name in icons)
  .sort()
  .map((name) => `'${name}'`)

const target = new URL('tags.d.ts', folder)
const text = `/** Written by tools/componentTags.mjs: the tags of this folder's components, of the component library and of the icons. */
type Vant = typeof import('vant')
type VantTags = { [Name in keyof Vant as \`Van\${Name}\`]: Vant[Name] }

type Icon = ${iconNames.join(' | ')}
type IconTags = { [Name in Icon as \`i-ph-\${Name}\`]: import('vue').FunctionalComponent<import('vue').SVGAttributes> }

declare module 'vue' {
  export interface GlobalComponents extends VantTags, IconTags {
${components.join('\n')}
  }
}

export {}
`
// Every write makes editors check the whole project again.
if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text)
