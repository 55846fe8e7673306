/** The uppermost open dialog that covers the page. */
export const findOpenDialog = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('[data-covers-page][data-open]')].at(-1);
