export type { BridgeTheme, DesktopBridge, PopoutCallWindowState, Unsubscribe } from './desktopBridge';
