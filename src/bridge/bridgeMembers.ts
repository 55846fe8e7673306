import * as z from 'zod/mini';
import type { LogRecord } from '@/shared';

const text = z.string().check(z.maxLength(10_000));
const optionalText = z.optional(text);
const theme = z.enum(['system', 'light', 'dark']);

const logRecord = z.looseObject({
  timestamp: text,
  level: z.enum(['log', 'table', 'info', 'warn', 'error', 'debug']),
  process: z.enum(['main', 'renderer']),
  tag: text,
  msg: z.string(),
}) as z.ZodMiniType<LogRecord>;

const popoutCallWindowState = z.nullable(
  z.object({
    callState: z.enum(['callIncoming', 'callActive', 'callEnded']),
    direction: z.enum(['INCOMING', 'OUTGOING']),
    title: text,
    subTitle: optionalText,
    theme,
    avatarUrl: z.optional(z.string()),
    avatarType: z.enum(['contact', 'unknown', 'anonymous']),
    establishedAt: z.optional(z.number()),
    terminatedAt: z.optional(z.number()),
  }),
);
const popoutCommand = z.enum(['accept', 'hangUp']);

const menuCommand = z.enum([
  ...(['show', 'about', 'settings', 'close', 'quit', 'cut', 'copy', 'paste', 'selectAll'] as const),
  ...(['toggle-sidebar', 'reload', 'zoomIn', 'zoomOut', 'zoomReset'] as const),
  ...(['exportLog', 'deleteCache', 'devTools'] as const),
]);

export type BridgeTheme = z.infer<typeof theme>;
/** What the popout call window shows; the main page builds it, the shell passes it on. */
export type PopoutCallWindowState = z.infer<typeof popoutCallWindowState>;
export type PopoutCommand = z.infer<typeof popoutCommand>;
export type MenuCommand = z.infer<typeof menuCommand>;
export type MenuEntry = { command: MenuCommand; label: string; isEnabled: boolean };
/** A line separates the groups. */
export type ApplicationMenu = { label: string; groups: MenuEntry[][] }[];

/** `Args` and `Result` exist as types only; the shell checks what a page sends with `schemas`. */
export type Member<Kind, Args, Result> = {
  kind: Kind;
  schemas: z.ZodMiniType[];
  signature?: [Args, Result];
};
type ArgsOf<Schemas> = { [Index in keyof Schemas]: z.infer<Schemas[Index]> };

/** Known before the page starts, so it is answered at once. */
const constant = <Result>(): Member<'constant', [], Result> => ({ kind: 'constant', schemas: [] });
/** From the page to the shell, without an answer. */
const message = <Schemas extends z.ZodMiniType[]>(
  ...schemas: Schemas
): Member<'message', ArgsOf<Schemas>, void> => ({ kind: 'message', schemas });
/** From the page to the shell, which answers later. */
const request = <Result, Schemas extends z.ZodMiniType[] = []>(
  ...schemas: Schemas
): Member<'request', ArgsOf<Schemas>, Result> => ({ kind: 'request', schemas });
/** From the shell to the page, which subscribes. */
const event = <Args extends unknown[] = []>(): Member<'event', Args, void> => ({
  kind: 'event',
  schemas: [],
});

/** Everything that pages and shell say to each other. Both sides follow from this table. */
export const bridgeMembers = {
  // App and log
  getAppVersion: constant<string>(),
  getSessionStartId: constant<string>(),
  getDeviceId: request<string>(),
  getDeviceName: request<string>(),
  getSystemLocale: request<string>(),
  writeLogRecord: message(logRecord),
  /** The shell's own records only. */
  getLogRecords: request<LogRecord[]>(),
  /** Each of them as it comes, for telemetry. */
  onShellLogRecord: event<[record: LogRecord]>(),
  exportLog: message(),
  showCrashWindow: message(),
  /** Loads the front end anew, from the crash page or the offline page. */
  restartApp: message(),

  // Links
  openExternal: message(text),
  writeToClipboard: message(z.string()),
  /** Deep links as the shell got them; it keeps one until the page says that it listens. */
  onDeepLink: event<[address: string]>(),
  notifyPageReady: message(),

  // Window and menu
  showWindow: message(),
  resizeWindow: message(),
  forceReload: message(),
  /** A shell with a native menu pops it up; the others hand it to the page to draw. */
  openMenu: message(),
  getApplicationMenu: request<ApplicationMenu>(),
  runMenuCommand: message(menuCommand, z.optional(z.boolean())),
  /** A page with a call or unsaved text listens for what would end it, asks the user, and runs it as confirmed. */
  onEndRequested: event<[entry: MenuEntry]>(),
  onToggleSidebar: event(),
  onSettingsShortcut: event(),
  setMissedCalls: message(z.boolean()),
  setApplicationUrl: message(z.enum(['prod', 'staging', 'dev'])),
  onPowerMonitorSuspend: event(),
  onPowerMonitorResume: event(),

  // Notifications and calls
  showIncomingCall: message(z.object({ id: text, title: text, message: text })),
  clearIncomingCall: message(text),
  onCallAccepted: event<[id: string]>(),
  onCallRejected: event<[id: string]>(),
  showWelcomeNotification: message(),
  showLogoutNotification: message(),
  showConnectionLostNotification: message(),
  clearConnectionLostNotification: message(),

  // Popout call window
  setPopoutCallWindowState: message(popoutCallWindowState),
  getPopoutCallWindowState: request<PopoutCallWindowState>(),
  onPopoutCallWindowState: event<[state: PopoutCallWindowState]>(),
  sendPopoutCommand: message(popoutCommand),
  onPopoutCommand: event<[command: PopoutCommand]>(),

  // Permissions
  getMicrophoneStatus: request<'not-determined' | 'granted' | 'denied' | 'restricted' | 'unknown'>(),
  requestMicrophonePermission: request<'granted' | 'denied'>(),

  // Preferences
  getCurrentTheme: request<BridgeTheme>(),
  changeTheme: request<void, [typeof theme]>(theme),
  setPreferredLanguage: message(z.enum(['DE', 'EN'])),
  getLaunchOnStartup: request<boolean>(),
  setLaunchOnStartup: request<void, [z.ZodMiniBoolean]>(z.boolean()),
  getStartMinimized: request<boolean>(),
  setStartMinimized: request<void, [z.ZodMiniBoolean]>(z.boolean()),
  toggleGlobalShortcutsSetting: message(z.boolean()),
  setIncomingCallShortcuts: message(z.object({ accept: text, decline: text })),
  getPopoutCallWindowSetting: request<boolean>(),
  togglePopoutCallWindowSetting: message(z.boolean()),
  onPopoutCallWindowSettingChanged: event<[event: unknown, isOn: boolean]>(),
};
