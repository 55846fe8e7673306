import type { MouseEvent } from 'react';

/** For the mouse on a list: the text field above goes on taking the keys. */
export const keepInputFocus = (event: MouseEvent) => event.preventDefault();
