/**
 * ESLint rules for imports. They point one way: pages → components → common → kit, and `src/app` may import all of
 * them. Files of `src/common` have no import cycles. Files that only one page uses belong beside that
 * page. Areas of the stand-in backend do not import each other.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, relative, resolve } from 'node:path'
import { require } from 'tsx/cjs/api'

const source = resolve(import.meta.dirname, '../src')
const standIn = resolve(import.meta.dirname, '../backend')
const layers = ['kit', 'common', 'components', 'pages', 'app']

/** Returns a path relative to a folder, with "/" on Windows too. */
const pathBelow = (folder, path) => relative(folder, path).replaceAll('\\', '/')

/** Returns the layer of a path below `src/`. All folders of pages form one layer. */
const layerOf = (path) => layers.indexOf(path.split('/')[0].replace(/^pages.*/, 'pages'))

/** Returns the path of an import below `src/`, or `undefined` when it is outside. */
function placeOf(written, file) {
  const path = written.startsWith('@/')
    ? resolve(source, written.slice(2))
    : written.startsWith('.') && resolve(dirname(file), written)
  const place = path && pathBelow(source, path)
  return place && !place.startsWith('..') ? place : undefined
}

/** Returns the files of all declared pages. */
function readPages() {
  const table = resolve(source, 'app/pages.ts')
  for (const path in require.cache) if (path.startsWith(table)) delete require.cache[path]
  const { pages } = require(table, import.meta.url)
  return new Set(
    Object.entries(pages).flatMap(([folder, rows]) =>
      Object.keys(rows).map((page) => `${folder}/${page}.vue`),
    ),
  )
}

/** Maps modules (paths without `.ts`) and component tags to the files of `src/` that use them. */
function readUsers() {
  const users = {}
  for (const path of readdirSync(source, { recursive: true })) {
    const file = path.replaceAll('\\', '/')
    if (!/\.(vue|ts)$/.test(file) || /\.(test|d)\.ts$/.test(file)) continue
    const text = readFileSync(`${source}/${file}`, 'utf8')
    const imports = [...text.matchAll(/(?:from|import\(|import) ?'(.+?)'/g)]
    const tags = file.endsWith('.vue') ? [...text.matchAll(/<([a-z][\w-]*)/g)] : []
    const used = [
      ...imports.map(([, written]) => placeOf(written, `${source}/${file}`)),
      ...tags.map(([, tag]) => tag),
    ]
    for (const each of used) if (each) (users[each] ??= []).push(file)
  }
  return users
}

let project
/** Cached for a few seconds, because editors keep ESLint running while files change. */
function readProject() {
  if (!project || Date.now() - project.readAt > 3000)
    project = { pages: readPages(), users: readUsers(), readAt: Date.now() }
  return project
}

const onImport = (check) => ({
  ImportDeclaration: check,
  ImportExpression: check,
  ExportNamedDeclaration: check,
  ExportAllDeclaration: check,
})

const rule = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      upwards:
        '{{from}} cannot import from {{to}}: imports point one way, pages → components → common → kit. What both need belongs in {{from}}, or comes in as an argument.',
      page: 'A page is not imported by another. What both need belongs in src/components or src/common; pages meet through routerJump, the store and eventBus.',
      beside:
        'This belongs to other pages. What pages of two folders share belongs in src/components or src/common.',
    },
  },
  create(context) {
    const file = context.filename
    const own = pathBelow(source, file)
    const layer = layerOf(own)
    if (own.startsWith('..') || layer < 0 || /\.test\.ts$/.test(file)) return {}

    function check({ source: from }) {
      const place = typeof from?.value === 'string' && placeOf(from.value, file)
      if (!place) return
      const target = layerOf(place)
      const report = (messageId) =>
        context.report({ node: from, messageId, data: { from: layers[layer], to: layers[target] } })
      if (target > layer) report('upwards')
      else if (layers[layer] !== 'pages' || target < layer) return
      else if (readProject().pages.has(place)) report('page')
      else if (place.split('/')[0] !== own.split('/')[0]) report('beside')
    }
    return onImport(check)
  },
}

/** Returns the pages that use a file, directly or through others, and the files of `src/app` that do. */
function pagesWith(file, seen = new Set()) {
  const { pages, users } = readProject()
  const tag = file.startsWith('components/') && file.endsWith('.vue') && file.split('/').at(-1).slice(0, -4)
  const isLast = (user) => pages.has(user) || user.startsWith('app/')
  for (const user of [...(users[file.replace(/\.ts$/, '')] ?? []), ...(users[tag] ?? [])]) {
    if (seen.has(user)) continue
    seen.add(user)
    if (!isLast(user)) pagesWith(user, seen)
  }
  return [...seen].filter(isLast)
}

const beside = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      alone: 'Only {{page}} uses this: it belongs in the folder that is named like it.',
    },
  },
  create(context) {
    const file = pathBelow(source, context.filename)
    if (!file.startsWith('components/') || /\.(test|d)\.ts$/.test(file)) return {}
    return {
      Program(node) {
        const [page, another] = pagesWith(file)
        if (page && !another) context.report({ node, messageId: 'alone', data: { page } })
      },
    }
  },
}

/** Returns the files of `src/common` that need a file, directly or through others. */
function importersOf(file, seen = new Set()) {
  for (const user of readProject().users[file.replace(/\.ts$/, '')] ?? []) {
    if (!user.startsWith('common/') || seen.has(user)) continue
    seen.add(user)
    importersOf(user, seen)
  }
  return seen
}

const noCycles = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      circle:
        'This file imports the current one, directly or through others. What both need belongs in a third file, or comes in as an argument.',
    },
  },
  create(context) {
    const file = pathBelow(source, context.filename)
    if (!file.startsWith('common/') || /\.test\.ts$/.test(file)) return {}
    const users = importersOf(file)
    return onImport(({ source: from }) => {
      const place = typeof from?.value === 'string' && placeOf(from.value, context.filename)
      if (place && users.has(`${place}.ts`)) context.report({ node: from, messageId: 'circle' })
    })
  },
}

/** Folders that all areas of the stand-in may import. */
const shared = ['records', 'switches']

const apart = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      area: 'Areas of the stand-in do not import each other. What {{own}} and {{other}} both need belongs in backend/records.',
    },
  },
  create(context) {
    const [own, ...inside] = pathBelow(standIn, context.filename).split('/')
    if (own === '..' || !inside.length || /\.test\.ts$/.test(context.filename)) return {}
    return onImport(({ source: from }) => {
      if (typeof from?.value !== 'string' || !from.value.startsWith('.')) return
      const [other, ...rest] = pathBelow(standIn, resolve(dirname(context.filename), from.value)).split('/')
      if (other !== '..' && rest.length && other !== own && !shared.includes(other))
        context.report({ node: from, messageId: 'area', data: { own, other } })
    })
  },
}

export const layerRules = {
  plugins: { layers: { rules: { oneWay: rule, noCycles, beside, apart } } },
  rules: {
    'layers/oneWay': 'error',
    'layers/noCycles': 'error',
    'layers/beside': 'error',
    'layers/apart': 'error',
  },
}
