const findControl = ({ target }: Event) =>
  target instanceof Element ? (target.closest('button, a, label, [role]') ?? target) : null;

/**
 * Many people double-click on everything. The first click may open a dialog, move the rows of a list or lead to another
 * page, and the second isn't meant for what lies under the pointer by then.
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null;
  let isStray = false;
  const guard = (event: MouseEvent) => {
    // What follows goes with its press: a click on a label comes a second time, from the label's field.
    if (event.type === 'mousedown') {
      const control = findControl(event);
      isStray = event.detail > 1 && control !== pressed;
      // A third click is meant again: somebody goes through a list whose rows move up, or closes one notice after another.
      pressed = control;
    }
    if (!isStray || event.detail < 2) return;
    event.preventDefault();
    event.stopPropagation();
  };
  // On the window: a dialog that sees a click begin on the document waits for its end, and takes the next one for it.
  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, guard, true);
}
