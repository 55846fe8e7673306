let pendingToken: string | undefined;

/** Tells the screen that a navigation is about to open that it should take the focus. The last request wins. */
export function setFocusRequest(token: string): void {
  pendingToken = token;
}

/** True, and the request is used up, when the pending request is this one. */
export function consumeFocusRequest(token: string): boolean {
  if (pendingToken !== token) return false;
  pendingToken = undefined;
  return true;
}

const channelHeaderToken = (channelId: string) => `channelHeader:${channelId}`;

export const requestChannelHeaderFocus = (channelId: string) =>
  setFocusRequest(channelHeaderToken(channelId));
export const consumeChannelHeaderFocus = (channelId: string) =>
  consumeFocusRequest(channelHeaderToken(channelId));
