/**
 * The phone's services and the page framework, as pages import them. All of this loads before the first screen, so
 * `phone/recorder`, which a single page needs, is imported by its own path.
 */
export * from './afterPaint'
export * from './appName'
export { prefetchedResponse } from './early'
export * from './emitter'
export * from './feedback/feedback'
export { default as DialogBox } from './feedback/DialogBox.vue'
export * from './layers'
export * from './loadCode'
export * from './newIdempotencyKey'
export * from './pages/address'
export {
  clearAllState,
  writeSessionState,
  pageStateScope,
  readSessionState,
  usePageState,
  useSessionState,
} from './pages/pageState'
export {
  nextPageId,
  onBackPress,
  onBarButton,
  onHide,
  onLoad,
  onPageScroll,
  onPullDownRefresh,
  onReachBottom,
  onReady,
  onResize,
  onShow,
  onUnload,
  pageUncovered,
  usePage,
  setPageScroller,
  pageKey,
  emitPageEvent,
  type Page,
  type Route,
} from './pages/page'
export {
  clearPages,
  closePagesBelow,
  frontmost,
  setPageStateBelow,
  findRoute,
  loadPage,
  navigateBack,
  openPage,
  pages,
  pressBack,
  resetPages,
  reopenPages,
  setMotion,
  setUpPages,
  stack,
  topPage,
  type Entry,
  type Motion,
  type OpenMethod,
} from './pages/stack'
export * from './request'
export * from './rpx'
export * from './storage'
export * from './tabBar'
export * from './vFront'
export * from './transfer'
export * from './wait'
export * from './phone/accounts'
export * from './phone/credentials'
export * from './phone/device'
export * from './phone/addresses'
export * from './phone/album'
export * from './phone/apps'
export * from './phone/backKey'
export * from './phone/cache'
export * from './phone/clipboard'
export * from './phone/compress'
export * from './phone/faceCheck'
export * from './phone/failure'
export * from './phone/foreground'
export * from './phone/haptics'
export * from './phone/keyboard'
export * from './phone/lines'
export * from './phone/livePlayer'
export * from './phone/livePusher'
export * from './phone/location'
export * from './phone/network'
export * from './phone/notifications'
export * from './phone/orientation'
export * from './phone/os'
export * from './phone/payments'
export * from './phone/permissions'
export { pictureText, securedAddress } from './phone/files'
export * from './phone/pictures'
export { banner } from './phone/simulated/banner'
export * from './phone/simulated/simulate'
export { hasPhone, isSimulated, missingPluginText } from './phone/simulated/standIn'
export { simulatedLaunchArguments } from './phone/simulated/apps'
export { simulateTextMessages } from './phone/simulated/textMessages'
export * from './phone/privacy'
export * from './phone/push'
export * from './phone/quit'
export * from './phone/savedFiles'
export * from './phone/scan/scan'
export * from './phone/screenOn'
export * from './phone/serviceChat'
export * from './phone/settings'
export * from './phone/sound'
export * from './phone/startScreen'
export * from './phone/statusBar'
export * from './phone/textZoom'
export * from './phone/updates'
export * from './phone/version'
export * from './phone/videoFrame'
export * from './phone/webView'
export * from './phone/weChat'
export { allowLeaving, followHistory, pagesHere } from './pages/history'
