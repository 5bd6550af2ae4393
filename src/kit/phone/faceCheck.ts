import { registerPlugin } from '@capacitor/core'
import { simulatedBy } from './simulated/standIn'

/**
 * Checks that a live person is in front of the camera, and who they are. Provided by a native plugin of its own
 * (docs/phone.md).
 */
export interface FaceCheckPlugin {
  /** Device data that the server requires before it allows a check. Passed on unchanged. */
  getMetaInfo(): Promise<Record<string, unknown>>
  /** Runs the check that the server has started under this id. */
  verify(check: { certifyId: string }): Promise<{ retCode: FaceCheckCode | `${FaceCheckCode}` }>
}

/** 1000 passed, 1001 system error, 1003 cancelled, 2002 no network, 2003 wrong clock, 2006 another person. */
export type FaceCheckCode = 1000 | 1001 | 1003 | 2002 | 2003 | 2006

const faceCheck = /* @__PURE__ */ registerPlugin<FaceCheckPlugin>('FaceCheck', {
  web: simulatedBy(async () => (await import('./simulated/faceCheck')).simulatedFaceCheck),
})

export const faceMetaInfo = () => faceCheck.getMetaInfo()

export const verifyFace = async (certifyId: string) =>
  Number((await faceCheck.verify({ certifyId })).retCode) as FaceCheckCode
