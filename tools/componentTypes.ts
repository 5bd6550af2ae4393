import { execFile } from 'node:child_process'
import type { Plugin } from 'vite'

/** Keeps `src/components/tags.d.ts` up to date during development, so that editors know new components and icons. */
export function componentTypes(): Plugin {
  let timer: ReturnType<typeof setTimeout> | undefined
  return {
    name: 'component-types',
    apply: 'serve',
    configureServer({ config, watcher }) {
      const write = () => execFile('node', ['tools/componentTags.mjs'], { cwd: config.root })
      write()
      watcher.on('all', (_, file) => {
        if (!file.endsWith('.vue')) return
        // Switching branches changes many files at once.
        clearTimeout(timer)
        timer = setTimeout(write, 200)
      })
    },
  }
}
