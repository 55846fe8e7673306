export { StartError } from './host/host';
export { runDesktopApp } from './runDesktopApp';
export { isDeepLink } from './utils/addresses';
