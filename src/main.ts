import { followBackKey, followHistory } from '@/kit'
import { followStatusBar } from './app/frame/statusBar'
import { loadLikelyPages } from './app/routes'
import { startApp } from './app/start'

/** Links that people have shared name the page behind a "#". */
const { pathname, search, hash } = location
const address = hash.startsWith('#/') ? hash.slice(1) : pathname + search

void startApp(document.querySelector('#app')!, address).then(() => {
  followHistory()
  // Once the first page has got what it needs.
  setTimeout(loadLikelyPages, 3000)
})
if (!('ontouchstart' in window)) void import('./app/mouse')
void followBackKey()
followStatusBar()
