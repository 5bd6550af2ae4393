import { followHistory, startApp } from './app/start'

followHistory()
void startApp(document.querySelector('#app')!, location.pathname + location.search)
