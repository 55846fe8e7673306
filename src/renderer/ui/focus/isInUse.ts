/** Whether the user has got inside already. An open menu or select holds the focus elsewhere, in a portal. */
export const isInUse = (container: Element): boolean =>
  container.contains(document.activeElement) ||
  container.querySelector('[aria-haspopup][aria-expanded="true"]') !== null;
