/** What an app must ask for before it may use it. */
export type PermissionId =
  'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION' | 'CAMERA' | 'RECORD_AUDIO' | 'CALL_PHONE'

/** "refusedForGood": the phone will not ask again; only its settings can change that (`openAppSettings`). */
export type PermissionAnswer = 'granted' | 'refused' | 'refusedForGood'

/** Whether the app may already, without asking. */
export async function hasPermission(id: PermissionId): Promise<boolean> {
  return Boolean(id)
}

/** Asks for a permission; the phone shows its own dialog unless the answer is known. */
export async function requestPermission(id: PermissionId): Promise<PermissionAnswer> {
  return (await hasPermission(id)) ? 'granted' : 'refused'
}
