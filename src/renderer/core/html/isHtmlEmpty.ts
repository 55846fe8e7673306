/** Whether nothing but tags and blanks is left. */
export const isHtmlEmpty = (html: string | null | undefined): boolean =>
  !html?.replace(/<[^>]*>/g, '').trim();
