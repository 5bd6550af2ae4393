import { followBackKey, followHistory } from '@/kit'
import { followStatusBar } from './app/frame/statusBar'
import { loadLikelyPages } from './app/routes'
import { startApp } from './app/start'

void startApp(document.querySelector('#app')!, location.pathname + location.search).then(() => {
  followHistory()
  // Once the first page has got what it needs.
  setTimeout(loadLikelyPages, 2000)
})
void followBackKey()
followStatusBar()
