import { actionSheet, modal, openAddress, osName } from '@/kit'
import { appConfig } from '@/common/settings'

export interface Spot {
  /** What stands beside the mark on the map. */
  name: string
  /** As the map service writes them. */
  longitude: number | string
  latitude: number | string
}

const mapApp = '高德地图'

/** Shows the way to a place in the map app that the person chooses, or on the map's web site where he has none. */
export async function showWayTo({ name, longitude, latitude }: Spot) {
  if ((await actionSheet([mapApp], '选择地图应用')) === undefined) return
  const [scheme, caller] =
    osName() === 'android' ? ['androidamap', 'appname'] : ['iosamap', 'applicationName']
  const query = `sourceApplication=${caller}&poiname=${name}&lat=${latitude}&lon=${longitude}&dev=0`
  if (await openAddress(encodeURI(`${scheme}://viewMap?${query}`), [scheme])) return
  const agreed = await modal({
    title: '提示',
    content: `检测到您本机暂未安装${mapApp}应用，是否要选择使用浏览器打开？`,
  })
  if (!agreed) return
  const position = `${longitude},${latitude}`
  await openAddress(`${appConfig.mapMarkerUrl}?position=${position}&name=${name}&src=mypage&coordinate=gaode`)
}
