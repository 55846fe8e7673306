import type { EventEmitter } from 'node:events';
import type { BridgeEvents, BridgeHandlers, BridgeTheme, MenuEntry } from '@/bridge';

/** A failure of the start that one sentence explains. */
export class StartError extends Error {}

export type Size = { width: number; height: number };
/** Counted from the upper left corner of the screen. */
type Place = { left: number; top: number };
export type EditCommand = 'cut' | 'copy' | 'paste' | 'selectAll';
export type ZoomCommand = 'zoomIn' | 'zoomOut' | 'zoomReset';

export type HostOptions = {
  productName: string;
  /** Added to the user agent of pages and workers. */
  userAgentSuffix: string;
  locale: string;
  dataFolder: string;
  hasDevTools: boolean;
  /** The front end's addresses, up to the path. They get the bridge, the microphone and headsets. */
  appPages: string[];
  /** The shell's own pages: answered from a folder without a server, and given the bridge too. */
  localPages: { address: string; folder: string };
  /** Pages below these addresses may show in a window, without the bridge. */
  loginAddresses: string[];
};

export type WindowOptions = {
  size: Size;
  /** Without it in the middle of the screen, a floating one near its lower edge. */
  place?: Place;
  handlers: (window: HostWindow) => BridgeHandlers;
  /** Its close button only asks: see `close-requested`. */
  staysOpen?: boolean;
  /** Frameless, above all windows, never taking the focus by itself. It starts hidden. */
  floats?: boolean;
};

export type WindowEvents = {
  /** A new document has replaced the last one. */
  navigated: [];
  loaded: [];
  'load-failed': [address: string];
  crashed: [];
  'close-requested': [];
  closed: [];
};

export interface HostWindow extends EventEmitter<WindowEvents> {
  /** With the current route. */
  readonly address: string;
  /** Resolves to whether the address could be reached. */
  load(address: string): Promise<boolean>;
  reload(): Promise<void>;
  /** Ends the page, and clears the cache and all that the front end has stored but the call logs that wait to be sent. */
  clearStoredData(): Promise<void>;
  send<Name extends keyof BridgeEvents>(name: Name, ...args: BridgeEvents[Name]): void;
  isListening(name: keyof BridgeEvents): boolean;
  show(): Promise<void>;
  /** Off the task list where the host can do that, else like `minimize`. */
  hide(): Promise<void>;
  minimize(): Promise<void>;
  close(): Promise<void>;
  /** Grows a smaller window, and keeps it so where the host can. */
  setMinimumSize(size: Size): Promise<void>;
  /** Those that the user has given it, also while it is hidden, minimized or maximized. */
  getBounds(): Promise<(Place & Size) | undefined>;
  getPageWidth(): Promise<number>;
  isResponding(): Promise<boolean>;
  setIcon(svg: string): Promise<void>;
  edit(command: EditCommand): Promise<void>;
  zoom(command: ZoomCommand): Promise<void>;
  writeToClipboard(text: string): Promise<void>;
  /** Asks the user where. */
  saveFile(name: string, content: Uint8Array): Promise<void>;
  openDevTools(): Promise<void>;
}

export type Notice = {
  title: string;
  body: string;
  isUrgent?: boolean;
  /** Without it the desktop decides. */
  timeoutMs?: number;
  buttons?: { label: string; onClick(): void }[];
  onClick(): void;
};

export type ShownNotice = {
  /** Says something else in its place, unless it has gone. */
  update(text: Pick<Notice, 'title' | 'body'>): void;
  hide(): void;
};

export type TrayContent = {
  iconFile: string;
  entries: (Pick<MenuEntry, 'label'> & { onClick(): void })[];
  onClick(): void;
};

/** All that the shell needs of the machine. What a desktop lacks is `undefined`. */
export interface Host {
  readonly hasFloatingWindows: boolean;
  openWindow(options: WindowOptions): Promise<HostWindow>;
  setTheme(theme: BridgeTheme): Promise<void>;
  /** In the user's browser, mail or phone program; any other kind of address is refused. */
  openExternal(address: string): void;
  notify?(notice: Notice): ShownNotice;
  /** Returns the function that gives the keys back to the other programs. */
  grabKeys?(accelerator: string, onPress: () => void): () => void;
  tray?: { show(content: TrayContent): void; isVisible(): boolean };
  onSleep?(listener: (isAsleep: boolean) => void): void;
  /** Resolves when the host has ended, whoever ended it. */
  readonly ended: Promise<void>;
  close(): Promise<void>;
}
