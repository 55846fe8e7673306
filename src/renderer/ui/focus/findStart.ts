const NAME_PX = 150;

/** Where a layer hides what an element is about: a wide row begins with a name. */
export function findStart(element: Element): number {
  const { x, width } = element.getBoundingClientRect();
  return x + Math.min(width / 2, NAME_PX);
}
