import { followBackKey, followHistory } from '@/kit'
import { followStatusBar } from './app/frame/statusBar'
import { startApp } from './app/start'

void startApp(document.querySelector('#app')!, location.pathname + location.search).then(followHistory)
void followBackKey()
followStatusBar()
