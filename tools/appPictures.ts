import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import sharp from 'sharp'
import { createBackend } from '../backend'
import { photograph } from '../backend/photograph'
import { standInSettings } from './settings'

const blankPages = 'default shopCart message network video search address order comment collect coupon'.split(
  ' ',
)
const skinImages =
  'loginImage pointsBg pointsMallBg storeCollectionCodeBg withdrawImmediatelyBg bindToSuperiorsBg'.split(' ')

/** The pictures that the app loads from its own picture servers, by the setting with the server's address. */
export const appPictures = {
  APP_IMAGES: [
    ...['yellow', 'green'].flatMap((skin) => [
      ...blankPages.map((name) => `blank/${skin}/${name}.png`),
      ...skinImages.map((name) => `skins/${skin}/${name}.png`),
    ]),
    'home/countryside.png',
    'home/vouchers.png',
    'home/live.png',
    'flashSale/clock.png',
    'franchise/join.png',
    'hotSelling/card.png',
    'test/static/ic_logo.png',
    'test/static/app-plus/collectionsA.png',
    'test/static/app-plus/collectionsB.png',
  ],
  APP_IMAGES_KELVO: [
    'invitation/registration.png',
    'live/room.png',
    'recruitment/operationCentre.png',
    'seeding/title.png',
  ],
  APP_IMAGES_KELVO_ONE: [
    // Heads and bands of the posters for goods and for shops.
    '294fd428-ef86-4f0d-ab3c-763db783250a.png',
    '45140a38-4c96-4b92-bfb1-0a23332f8935.png',
    '137e3381-1fff-4217-9e80-dd50f600401e.png',
    '8aa8498c-4a05-4f1b-8d5a-54622d03729c.png',
    'franchiseA.png',
    'franchiseB.png',
    'newsHead.png',
    'papersMark.png',
    'zoneCard.png',
  ],
}

/** Adds the stand-in's pictures to a build, unless the deployment has its own. */
export async function addAppPictures(folder: string, own: Record<string, string>) {
  const backend = createBackend(standInSettings)
  async function add(address: string) {
    const response = await backend.fetch(new Request(`http://stand-in${address}`))
    const isDrawing = response.headers.get('content-type') === 'image/svg+xml'
    const picture = isDrawing ? await photograph(await response.text()) : await response.arrayBuffer()
    mkdirSync(dirname(folder + address), { recursive: true })
    writeFileSync(folder + address, await sharp(picture).png({ palette: true }).toBuffer())
  }
  const unchanged = Object.entries(appPictures).filter(([name]) => own[name] === standInSettings[name])
  await Promise.all(
    unchanged.flatMap(([name, files]) => files.map((file) => add(standInSettings[name] + file))),
  )
}
