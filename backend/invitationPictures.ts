import { Hono } from 'hono'
import { renderSVG } from 'uqr'
import { emojiImage, escaped, image } from './pictures'
import type { Variables } from './servers'

/** Posters for inviting friends, and pictures for future partners. */

const letters = 'font-family="PingFang SC,Noto Sans CJK SC,sans-serif"'

const svg = (width: number, height: number, [top, bottom]: readonly [string, string], content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width * 2}" height="${height * 2}">
<defs><linearGradient id="g" x2=".4" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs>
<rect width="${width}" height="${height}" fill="url(#g)"/>${content}</svg>`

const words = (text: string, x: number, y: number, size: number, style = 'fill="#fff"') =>
  `<text x="${x}" y="${y}" font-size="${size}" ${letters} ${style}>${escaped(text)}</text>`
const centred = 'text-anchor="middle"'

const designs = [
  {
    colours: ['#ff9a4d', '#ff5a3c'],
    title: '好东西',
    line: '要和好朋友一起分享',
    thing: '1f381',
    beside: '1f353,1f34a',
  },
  {
    colours: ['#2fc98e', '#0d9a72'],
    title: '产地直发',
    line: '把田间的新鲜带回家',
    thing: '1f9fa',
    beside: '1f345,1f33d',
  },
  {
    colours: ['#f58bb0', '#e2517f'],
    title: '一起省',
    line: '新朋友下单更划算',
    thing: '1f6cd-fe0f',
    beside: '1f49d,1f389',
  },
] as const

/** Addresses of a user's posters, whose code opens this link. */
export const invitationPosters = (name: string, link: string) =>
  designs.map(
    (_, design) => `/files/invitations/${design}.svg?${new URLSearchParams({ name, link }).toString()}`,
  )

function poster(
  { colours, title, line, thing, beside }: (typeof designs)[number],
  name: string,
  link: string,
) {
  const [left = '', right = ''] = beside.split(',')
  const code = renderSVG(link, { border: 1 }).replace('<svg ', '<svg x="204" y="386" width="76" height="76" ')
  return svg(
    300,
    480,
    colours,
    `<circle cx="150" cy="236" r="112" fill="#fff" opacity=".16"/><circle cx="150" cy="236" r="84" fill="#fff" opacity=".2"/>
${words(title, 24, 64, 38, 'fill="#fff" font-weight="700"')}${words(line, 24, 92, 15, 'fill="#fff" opacity=".92"')}
${emojiImage(thing, 76, 158, 148)}${emojiImage(left, 22, 268, 62, -14)}${emojiImage(right, 222, 262, 58, 12)}
<rect x="12" y="374" width="276" height="94" rx="14" fill="#fff"/>
${words(`${name} 邀请您`, 26, 412, 15, 'fill="#333" font-weight="600"')}${words('长按识别二维码，一起逛Tavix', 26, 436, 11, 'fill="#777"')}${code}`,
  )
}

export const invitationPictures = new Hono<{ Variables: Variables }>()

invitationPictures.get('/invitations/:design{\\d\\.svg}', (c) => {
  const design = designs[Number.parseInt(c.req.param('design'))]
  const { name = '', link = '' } = c.req.query()
  return design ? image(poster(design, name, link)) : c.notFound()
})

/** Background of a poster that the app draws. The app adds the code and the inviter's id in the white field. */
const registration = () =>
  svg(
    260,
    410,
    ['#ffb35c', '#ff6a3d'],
    `<circle cx="130" cy="138" r="82" fill="#fff" opacity=".18"/>${emojiImage('1f9e7', 82, 84, 100)}
${words('邀请您注册Tavix', 130, 44, 24, `fill="#fff" font-weight="700" ${centred}`)}${words('好物天天有，朋友一起逛', 130, 66, 12, `fill="#fff" ${centred}`)}
<rect x="50" y="200" width="160" height="172" rx="14" fill="#fff"/>${words('我的邀请ID', 130, 219, 10, `fill="#888" ${centred}`)}
${words('长按识别二维码', 130, 340, 12, `fill="#333" font-weight="600" ${centred}`)}${words('注册后成为我的好友', 130, 358, 10, `fill="#888" ${centred}`)}`,
  )

const chances = [
  ['1f30f', '全球招募', '一座城市，一个运营中心'],
  ['1f91d', '平台扶持', '选址、培训、开业，一路有人陪'],
  ['1f69a', '货源直供', '产地工厂直发，不压货不囤货'],
  ['1f4c8', '长期收益', '服务好身边的人，收益细水长流'],
] as const

const operationCentre = () =>
  svg(
    375,
    860,
    ['#54acfd', '#2b6fe0'],
    `<circle cx="187" cy="200" r="120" fill="#fff" opacity=".14"/>${emojiImage('1f3d9-fe0f', 97, 120, 180)}
${words('全球招募运营中心', 187, 62, 32, `fill="#fff" font-weight="700" ${centred}`)}${words('和Tavix一起，把好东西带到更多地方', 187, 92, 15, `fill="#fff" ${centred}`)}
${chances
  .map(
    ([thing, title, line], index) =>
      `<g transform="translate(20 ${330 + index * 104})"><rect width="335" height="90" rx="14" fill="#fff"/>${emojiImage(thing, 18, 17, 56)}${words(title, 92, 41, 18, 'fill="#222" font-weight="600"')}${words(line, 92, 65, 13, 'fill="#666"')}</g>`,
  )
  .join('')}
${words('详询全国客服热线 400-000-1688', 187, 790, 15, `fill="#fff" ${centred}`)}`,
  )

invitationPictures.get('/kelvo/invitation/registration.png', () => image(registration()))
invitationPictures.get('/kelvo/recruitment/operationCentre.png', () => image(operationCentre()))
