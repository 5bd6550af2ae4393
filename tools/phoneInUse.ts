const granted = 'granted'

/** The storage of a phone on which the app has been used before, so that it starts without dialogs and resets. */
export const phoneInUse = {
  privacy_agreed: true,
  /** Higher than any app version, so that the skin is not reset as after an update. */
  versionCode: 1_000_000,
  playedPhone: {
    permissions: {
      WRITE_EXTERNAL_STORAGE: granted,
      ACCESS_FINE_LOCATION: granted,
      CAMERA: granted,
      RECORD_AUDIO: granted,
      CALL_PHONE: granted,
    },
  },
}
