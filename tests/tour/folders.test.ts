import { existsSync } from 'node:fs'
import { expect, it } from 'vitest'
import { pages } from '../../src/app/pages'

it('goes through every folder that has a page', () => {
  const built = Object.entries(pages).flatMap(([folder, rows]) =>
    Object.keys(rows).some((name) => existsSync(`src/${folder}/${name}.vue`)) ? folder : [],
  )
  const forgotten = built.filter((folder) => !existsSync(`tests/tour/${folder}.test.ts`))
  expect(forgotten, 'Each needs its tests/tour/FOLDER.test.ts, like the others there').toEqual([])
})
