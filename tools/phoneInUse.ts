const granted = 'granted'

/** What a phone has stored on which the app is in use: it asks and resets nothing at its start. */
export const phoneInUse = {
  privacy_agreed: true,
  /** Later than any version that runs here: the skin stays as it is. */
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
