import { it } from 'vitest'
import { walk } from './walk'

it('begins with slides and leads to the home tab', async () => {
  const { open, tap, at, see } = await walk()
  await open('/')
  await at('/pages/guideAd')
  await tap('跳过')
  await at('/pages/home')
  await see('首页')
})
