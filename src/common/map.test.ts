import { expect, it } from 'vitest'
import { getLocation } from '@/kit'
import { openApp } from '../../tests/openApp'
import { placeAt, placesAround, spotText } from './map'
import { placeText } from './place'

it('tells where the phone is and what lies around it', async () => {
  await openApp('/pages_other/noNetwork')
  const spot = await getLocation()
  expect(spot).toBeDefined()
  const here = spot && (await placeAt(spot))
  expect(here && placeText(here)).toMatch(/^浙江省杭州市..区..街道./)

  const near = spot ? await placesAround(spotText(spot), '超市') : []
  expect(near.map(({ name }) => name)).toContain('西湖永辉超市')
  const distances = near.map(({ distance }) => Number(distance))
  expect(distances).toEqual([...distances].sort((a, b) => a - b))
})

it('names a municipality once, and finds nothing for words that no place has', async () => {
  await openApp('/pages_other/noNetwork')
  expect(await placeAt({ longitude: 116.46, latitude: 39.92 })).toMatchObject({
    pname: '北京市',
    cityname: '北京市',
    name: expect.stringMatching(/^(?!北京)/) as string,
  })
  expect(await placesAround('', '火星')).toEqual([])
})
