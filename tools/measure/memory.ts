import { closeAdvertisements, openScreen } from '../browser'
import { weighMemory, type Measurement } from '../slowPhone'

/** Opens and closes a goods page 50 times, and measures the memory that remains in use. */
export const measurement: Measurement = {
  runs: 1,
  async run(browser, url) {
    const page = await openScreen(browser, {})
    await closeAdvertisements(page)
    await page.goto(`${url}/pages/home`)

    const after = async (times: number) => {
      for (let time = 0; time < times; time++) {
        await page.locator('[data-goods]').first().tap()
        await page.locator('.page + .page').waitFor()
        await page.waitForTimeout(400)
        await page.evaluate(() => history.back())
        await page.locator('.page + .page').waitFor({ state: 'detached' })
      }
      return weighMemory(page)
    }
    const after25 = await after(25)
    const after50 = await after(25)
    await page.context().close()
    return [
      ['Memory after 50 pages opened and closed', after50, 30, 'MB'],
      ['Of which added by the last 25', after50 - after25, 0.3, 'MB'],
    ]
  },
}
