import { CapacitorException, ExceptionCode } from '@capacitor/core'

/** Why a service of the phone has failed, for the person to read: in its own words, or else in those given here. */
export function failureText(error: unknown, otherwise: string) {
  console.warn(error)
  if (!(error instanceof CapacitorException)) return otherwise
  return error.code === ExceptionCode.Unimplemented ? '当前版本不支持此功能' : error.message || otherwise
}

/** Whether this phone, or this browser, cannot do it at all. */
export const isUnsupported = (error: unknown) =>
  error instanceof CapacitorException &&
  (error.code === ExceptionCode.Unimplemented || error.code === ExceptionCode.Unavailable)
