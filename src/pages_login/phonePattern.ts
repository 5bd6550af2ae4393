/** What may be typed as a phone number to sign in or register with. */
export const phonePattern = /^1[2-9]\d{9}$/
