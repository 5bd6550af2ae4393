/** Opens this app's page in the phone's settings. */
export async function openAppSettings(): Promise<void> {}

/** Opens the notification settings of this app. */
export async function openNotificationSettings(): Promise<void> {}
