/** With this the franchise's pages are shared. */
export const invitation = '快来和我一起加入zev吧！'
