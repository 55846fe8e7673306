/** The uppermost open dialog that keeps the page below out of reach. */
export const findOpenDialog = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('[data-keeps-page-out][data-open]')].at(-1);

/** What stays in reach above it: notices, and the card of a call that has rung meanwhile. */
export const ABOVE_DIALOGS = '[data-sonner-toaster], [data-above-dialogs]';
