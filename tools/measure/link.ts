import { openSlowPhone, type Measurement } from '../slowPhone'

/** Measures from opening a shared link to the picture of its goods. */
export const measurement: Measurement = {
  runs: 9,
  async run(browser, url) {
    const phone = await openSlowPhone(browser, { goods: '.page--top img' })
    await phone.page.goto(`${url}/pages_goods/detail?id=10001`)
    const goods = await phone.seen('goods')
    await phone.close()
    return [['From a shared link to the picture of its goods', goods, 1000, 'ms']]
  },
}
