import { CapacitorException, ExceptionCode } from '@capacitor/core'

/** Message for the user when a phone service fails: the service's own, or the given fallback. */
export function failureText(error: unknown, otherwise: string) {
  console.warn(error)
  if (!(error instanceof CapacitorException)) return otherwise
  return error.code === ExceptionCode.Unimplemented ? '当前版本不支持此功能' : error.message || otherwise
}

/** Whether the service, or the app that provides it, is not installed. */
export const isMissing = (error: unknown) =>
  error instanceof CapacitorException && error.code === ExceptionCode.Unavailable

/** Whether this phone or browser does not support the service at all. */
export const isUnsupported = (error: unknown) =>
  isMissing(error) || (error instanceof CapacitorException && error.code === ExceptionCode.Unimplemented)
