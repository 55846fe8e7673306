type FocusRequest = 'contacts' | 'inboxContactDialog' | 'sidebarToggle' | `channelHeader:${string}`;

let pendingToken: FocusRequest | undefined;

/** Tells the screen that a navigation is about to open that it should take the focus. The last request wins. */
export function setFocusRequest(token: FocusRequest): void {
  pendingToken = token;
}

/** True, and the request is used up, when the pending request is this one. */
export function consumeFocusRequest(token: FocusRequest): boolean {
  if (pendingToken !== token) return false;
  pendingToken = undefined;
  return true;
}

export const requestChannelHeaderFocus = (channelId: string) => setFocusRequest(`channelHeader:${channelId}`);
export const consumeChannelHeaderFocus = (channelId: string) =>
  consumeFocusRequest(`channelHeader:${channelId}`);
