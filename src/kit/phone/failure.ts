import { CapacitorException, ExceptionCode } from '@capacitor/core'

/** Why a service of the phone has failed, for the person to read. */
export function failureOf(error: unknown) {
  if (error instanceof CapacitorException && error.code === ExceptionCode.Unimplemented)
    return '当前版本不支持此功能'
  return error instanceof Error ? error.message : String(error)
}
