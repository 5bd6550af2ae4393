import Face from '~icons/ph/user-focus-fill'
import type { FaceCheckCode, FaceCheckPlugin } from '../faceCheck'
import { simulate } from './simulate'

export const simulatedFaceCheck: FaceCheckPlugin = {
  getMetaInfo: async () => ({ deviceType: 'browser', appName: document.title }),
  async verify({ certifyId }) {
    const retCode = await simulate<FaceCheckCode>(
      '人脸识别',
      { 本人通过: 1000, 不是本人: 2006, 系统错误: 1001, 网络错误: 2002, 时间错误: 2003, 中断: 1003 },
      { text: '请将面部置于取景框内，缓慢眨眼', colour: '#1677ff', icon: Face },
    )
    // Servers receive the result from the face-check service, not from the app.
    await fetch('/switches/faceChecks', { method: 'POST', body: JSON.stringify({ certifyId, retCode }) })
    return { retCode }
  },
}
