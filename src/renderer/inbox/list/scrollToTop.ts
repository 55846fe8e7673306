/**
 * Scrolls to the top, smoothly unless reduced motion is preferred; null does nothing.
 */
export function scrollToTop(element: HTMLElement | null): void {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  element?.scrollTo({ top: 0, behavior: isStill ? 'instant' : 'smooth' });
}
