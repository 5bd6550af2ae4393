/** The phone, as pages see it. */
export * from './emitter'
export * from './feedback/feedback'
export * from './layers'
export * from './pages/address'
export {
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
  usePage,
  holdScroller,
  pageKey,
  tell,
  type Page,
  type PageScroll,
  type Route,
} from './pages/page'
export {
  clearPages,
  keyboard,
  loadPage,
  navigateBack,
  openPage,
  pages,
  pressBack,
  setMotion,
  setUpPages,
  stack,
  topPage,
  type Motion,
  type OpenMethod,
} from './pages/stack'
export * from './request'
export * from './rpx'
export * from './storage'
export * from './tabBar'
export * from './phone/clipboard'
export * from './phone/credentials'
export * from './phone/network'
export * from './phone/os'
export * from './phone/permissions'
export * from './phone/pictures'
export * from './phone/play/play'
export * from './phone/settings'
export { followHistory } from './pages/history'
