export type {
  ApplicationMenu,
  BridgeTheme,
  MenuCommand,
  MenuEntry,
  PopoutCallWindowState,
  PopoutCommand,
} from './bridgeMembers';
export { SHELL_MARKER, SIDEBAR_COLLAPSABLE_WIDTH } from './constants';
export type {
  BridgeEvents,
  BridgeHandlers,
  BridgeSetup,
  DesktopBridge,
  ShellMessage,
  Unsubscribe,
} from './desktopBridge';
