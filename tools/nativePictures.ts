import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import sharp from 'sharp'

/**
 * How the app's icon is drawn into each kind of picture: the visible area in the icon's own units, and the corners of
 * its background.
 */
const kinds = [
  { name: /^ic_launcher\.png$/, seen: '0 0 64 64', ground: 'rx="15"' },
  { name: /^ic_launcher_round\.png$/, seen: '0 0 64 64', ground: 'rx="32"' },
  // Android draws it on a background of any shape, and may crop up to a sixth on each side.
  { name: /^ic_launcher_foreground\.png$/, seen: '-16 -16 96 96' },
  { name: /^AppIcon.*\.png$/, seen: '0 0 64 64', ground: 'rx="0"', opaque: true },
  { name: /^splash.*\.png$/, seen: '-108 -108 280 280', opaque: true },
]

/** Replaces Capacitor's icons and splash screens with ours, in the same sizes. */
export async function drawNativePictures(folder = '.') {
  const icon = readFileSync('public/favicon.svg', 'utf8')
  for (const os of ['android/app/src/main/res', 'ios/App/App/Assets.xcassets'])
    for (const file of readdirSync(`${folder}/${os}`, { recursive: true, withFileTypes: true })) {
      const kind = kinds.find(({ name }) => name.test(file.name))
      if (!kind) continue
      const path = `${file.parentPath}/${file.name}`
      const { width, height } = await sharp(path).metadata()
      const drawing = icon
        .replace(
          /viewBox=".*?"/,
          `width="${width}" height="${height}" viewBox="${kind.seen}" preserveAspectRatio="xMidYMid slice"`,
        )
        .replace(/<rect.*?\/>/, (rect) => (kind.ground ? rect.replace(/rx=".*?"/, kind.ground) : ''))
      const picture = sharp(Buffer.from(drawing))
      if (kind.opaque) picture.flatten({ background: '#FFA028' })
      writeFileSync(path, await picture.png().toBuffer())
    }
}
