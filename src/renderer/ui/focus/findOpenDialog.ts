/** The uppermost open dialog that keeps the page below out of reach. */
export const findOpenDialog = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('[data-keeps-page-out][data-open]')].at(-1);
