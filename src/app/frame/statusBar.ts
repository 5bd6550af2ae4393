import { watchEffect } from 'vue'
import { setStatusBarText, topPage } from '@/kit'
import type { PageRoute } from '../routes'

/** The clock and the signs beside it take the colour of the title below them. */
export const followStatusBar = () =>
  watchEffect(() => {
    const page = topPage()
    if (page) void setStatusBarText(page.bar.text ?? (page.route as PageRoute).style.text ?? 'white')
  })
