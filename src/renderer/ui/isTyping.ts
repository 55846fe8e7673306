/** Whether the caret is in a field: whatever took the focus now would get the next keys. */
export const isTyping = (): boolean =>
  !!document.activeElement?.matches('input, textarea, [contenteditable=true]');
