export type FocusRequest = 'contacts' | 'inboxContactDialog' | 'sidebarToggle' | `channelHeader:${string}`;

let pending: FocusRequest | undefined;

/** Tells an area that is about to come that it should take the focus. The last request wins. */
export function setFocusRequest(request: FocusRequest): void {
  pending = request;
}

/** True, and the request is used up, when the pending request is this one. */
export function consumeFocusRequest(request: FocusRequest): boolean {
  if (pending !== request) return false;
  pending = undefined;
  return true;
}
