/** Nobody can guess it: many paths of the market ask for a number, and for no sign-in. */
export const secretNumber = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), (byte) => byte % 10).join('')
