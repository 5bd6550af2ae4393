/** The text with which franchise pages are shared. */
export const invitation = '快来和我一起加入zev吧！'
