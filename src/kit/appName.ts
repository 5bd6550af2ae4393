/** The app's name on the phone (also in `index.html` and `capacitor.config.ts`). */
export const appName = 'TavixAI智能商城'
