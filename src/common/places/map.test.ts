import { expect, it } from 'vitest'
import { openApp } from '../../../tests/openApp'
import { findPhone, placeAt, placesAround, locationOf } from './map'
import { placeText } from './place'

it("finds the phone's position and places nearby", async () => {
  await openApp('/pages_other/noNetwork')
  const spot = (await findPhone()) ?? ''
  // The GPS position is 120.1303,30.2592, half a kilometre away.
  expect(spot).toMatch(/^120\.135\d+,30\.256\d+$/)
  const here = await placeAt(spot)
  expect(here && placeText(here)).toMatch(/^浙江省杭州市..区..街道./)

  const near = (await placesAround(spot, '超市')) ?? []
  expect(near.map(({ name }) => name)).toContain('西湖永辉超市')
  const distances = near.map(({ distance }) => Number(distance))
  expect(distances).toEqual([...distances].sort((a, b) => a - b))
})

it('finds the position of an address', async () => {
  await openApp('/pages_other/noNetwork')
  expect(await locationOf('浙江省杭州市西湖区文二路328号')).toMatch(/^120\.\d+,30\.\d+$/)
  expect(await locationOf('火星')).toBeUndefined()
})

it('names a municipality once, and finds nothing for unknown words', async () => {
  await openApp('/pages_other/noNetwork')
  expect(await placeAt('116.46,39.92')).toMatchObject({
    pname: '北京市',
    cityname: '北京市',
    name: expect.stringMatching(/^(?!北京)/) as string,
  })
  expect(await placesAround('', '火星')).toEqual([])
})

it('finds an address without some of its parts', async () => {
  const regeocode = {
    formatted_address: '浙江省杭州市龙井路88号',
    addressComponent: { province: '浙江省', city: '杭州市' },
  }
  await openApp('/pages_other/noNetwork', {
    answers: (answer, path) =>
      path.endsWith('/geocode/regeo') ? Response.json({ status: '1', regeocode }) : answer,
  })
  const found = { pname: '浙江省', cityname: '杭州市', adname: '', name: '龙井路88号' }
  expect(await placeAt('120.13,30.25')).toMatchObject(found)
})
