/** A random number that cannot be guessed. Many paths of the market require a number but no sign-in. */
export const secretNumber = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), (byte) => byte % 10).join('')
