/** Whether keys pressed there write text. */
export const isTextField = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('input, textarea, [contenteditable="true"]') !== null;

/** Whether the caret is in a field: whatever took the focus now would get the next keys. */
export const isTyping = (): boolean => isTextField(document.activeElement);
