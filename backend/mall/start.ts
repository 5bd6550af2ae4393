/*
 * Answers the app's start-up request with a fixed list of three slides, of which only the last
 * replaces the empty default of skip, giving a page path.
 */
import { mall2, ok } from '../servers'
import { picture } from '../pictures'

/** The slides shown when the app starts. */
const slide = (image: string, type: string, typeContent: string, skip = '') => ({
  image,
  type,
  typeContent,
  skip,
  description: '',
})
mall2.post('/api/common/loginUser/startUpImg', (c) =>
  ok(c, [
    slide(picture.slide('夏日鲜果季', '产地直采 · 48小时到家', '1f349,1f353', 1), '127', '62'),
    slide(picture.slide('新品抢先看', '每周上新 · 好物先到', '1f381,2728', 4), '127', '61'),
    slide(
      picture.slide('提货券商城', '一券在手 · 好物任选', '1f39f-fe0f,1f6cd-fe0f', 0),
      '120',
      '',
      '/pages/subPackage/home/pointsMall',
    ),
  ]),
)
