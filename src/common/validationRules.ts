/** What a text must look like. */
export const validationRules = {
  /** A mobile number. */
  tel: /^1[3-9]\d{9}$/,
  /** The same where older numbers are still about: to sign in, and of who gets an order. */
  phone: /^1[2-9]\d{9}$/,
  /** The number of an identity card. */
  identity: /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/,
}
