import { expect, it } from 'vitest'
import { headerColours } from './colours'

it.each([
  ['#FFFFFF', 'var(--ink)'],
  ['#FFC343', 'var(--ink)'],
  ['#508E2E', '#fff'],
] as const)('writes readable titles on %s', (header, ink) => {
  expect(headerColours({ header })).toMatchObject({ '--header-ground': header, '--header-ink': ink })
})
