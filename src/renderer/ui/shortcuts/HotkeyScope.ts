import { useSyncExternalStore } from 'react';

/** Groups of shortcuts that the call situation switches on and off. */
export const HotkeyScope = {
  DEFAULT: 'default',
  CALL_ESTABLISHED: 'callEstablished',
  CALL_INCOMING: 'callIncoming',
  CALL_OUTGOING: 'callOutgoing',
  CALL_TERMINATING: 'callTerminating',
  POST_CALL_REVIEW: 'postCallReview',
  FEEDBACK: 'feedback',
  OMNIBAR: 'omnibar',
  SIDEBAR: 'sidebar',
  CONTACTS: 'contacts',
} as const;
export type HotkeyScope = (typeof HotkeyScope)[keyof typeof HotkeyScope];

const activeScopes = new Set<HotkeyScope>([HotkeyScope.DEFAULT]);
const listeners = new Set<() => void>();

const notify = () => {
  for (const listener of [...listeners]) listener();
};

export function enableHotkeyScope(scope: HotkeyScope) {
  activeScopes.add(scope);
  notify();
}

export function disableHotkeyScope(scope: HotkeyScope) {
  activeScopes.delete(scope);
  notify();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
};

/** Whether one of the scopes is active; always true for a shortcut without scopes. */
export function useIsScopeActive(scopes?: HotkeyScope | HotkeyScope[]) {
  return useSyncExternalStore(
    subscribe,
    () => !scopes || [scopes].flat().some((scope) => activeScopes.has(scope)),
  );
}
