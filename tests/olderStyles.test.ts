import postcss from 'postcss'
import { expect, it } from 'vitest'
import { olderStyles } from '../tools/olderPhones'

it.each([
  ['a{height:min(94dvh, 9px)}', 'a{height:min(94vh, 9px);height:min(94dvh, 9px)}'],
  [
    'a{overflow-wrap:anywhere}',
    'a{overflow-wrap:anywhere}@supports not (overflow-wrap: anywhere){a{word-break:break-word}}',
  ],
  [
    'a{top:0;translate:-50% 0;rotate:90deg}',
    'a{top:0;translate:-50% 0;rotate:90deg}@supports not (translate: 0){a{transform:translate(-50%, 0) rotate(90deg)}}',
  ],
  [
    '@keyframes b{to{opacity:0;scale:2}}',
    '@keyframes b{to{opacity:0;scale:2}}@supports not (translate: 0){@keyframes b{to{opacity:0;transform:scale(2)}}}',
  ],
  [
    'a{color:color-mix(in srgb, var(--c, #123) 70%, #000);top:0}',
    'a{color:var(--c, #123);top:0}@supports (color: color-mix(in srgb, red, red)){a{color:color-mix(in srgb, var(--c, #123) 70%, #000)}}',
  ],
  [
    'a{background:linear-gradient(color-mix(in srgb, var(--c), #fff 86%), red)}',
    'a{background:linear-gradient(#fff, red)}@supports (color: color-mix(in srgb, red, red)){a{background:linear-gradient(color-mix(in srgb, var(--c), #fff 86%), red)}}',
  ],
])('rewrites %s for older phones', async (style, older) => {
  const { css } = await postcss([olderStyles()]).process(style, { from: undefined })
  expect(css.replace(/\n\s*/g, '').replace(/ \{/g, '{')).toBe(older)
})
