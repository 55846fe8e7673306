/** The desktop shell adds this word to the user agent of its windows. */
export const SHELL_MARKER = 'ParlonaDesktop/';

/** Narrower windows always show the collapsed sidebar, and the menu can't toggle it. */
export const SIDEBAR_COLLAPSABLE_WIDTH = 1099;
