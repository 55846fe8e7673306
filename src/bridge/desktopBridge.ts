import type { bridgeMembers, Member } from './bridgeMembers';

export type Unsubscribe = () => void;

type Members = typeof bridgeMembers;
type Signature<Name extends keyof Members> = NonNullable<Members[Name]['signature']>;
type NameOf<Kind> = {
  [Name in keyof Members]: Members[Name] extends Member<Kind, unknown, unknown> ? Name : never;
}[keyof Members];

/** The arguments of each event. */
export type BridgeEvents = { [Name in NameOf<'event'>]: Signature<Name>[0] };

type Call<Name extends keyof Members, Result> = (...args: Signature<Name>[0]) => Result;
type Immediate = { [Name in NameOf<'constant' | 'message'>]: Call<Name, Signature<Name>[1]> };

/** The shell's side. What a shell leaves out, its pages don't find in the bridge. */
export type BridgeHandlers = Partial<
  Immediate & { [Name in NameOf<'request'>]: Call<Name, Signature<Name>[1] | Promise<Signature<Name>[1]>> }
>;

/** The page's side. The page can be newer than the installed shell, so every member can be missing. */
export type DesktopBridge = { platform: 'win32' | 'darwin' | 'linux' } & Partial<
  Immediate & { [Name in NameOf<'request'>]: Call<Name, Promise<Signature<Name>[1]>> } & {
    [Name in NameOf<'event'>]: (callback: Call<Name, void>) => Unsubscribe;
  }
>;

/** What `installBridge` is told. */
export type BridgeSetup = {
  /** The global function that carries a text to the shell, and the one by which the shell answers. */
  sendName: string;
  receiveName: string;
  /** The addresses, up to the path, whose documents get the bridge. */
  ownPages: string[];
  members: { name: string; kind: Members[keyof Members]['kind']; value?: unknown }[];
  hasDevTools: boolean;
};

export type ShellMessage =
  | { type: 'answer'; id: number; value?: unknown; error?: string }
  | { type: 'event'; name: string; args: unknown[] };

declare global {
  var desktopBridge: DesktopBridge | undefined;
}
