import type { MouseEvent } from 'react';

/** Lets only the first click of a double click through, so that it never dials twice. Keyboard clicks count 0. */
export const ignoreRepeatClick =
  <E extends MouseEvent>(handler: (event: E) => void) =>
  (event: E) => {
    if (event.detail < 2) handler(event);
  };
