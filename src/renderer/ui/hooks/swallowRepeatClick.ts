/** The second half of a double click isn't meant for what has taken the place of the pressed button. */
export function swallowRepeatClick() {
  const listening = new AbortController();
  const swallow = (event: MouseEvent) => {
    if (event.detail > 1) {
      event.preventDefault();
      event.stopPropagation();
    } else if (event.type === 'mousedown') listening.abort();
  };
  for (const type of ['mousedown', 'click'] as const) {
    window.addEventListener(type, swallow, { capture: true, signal: listening.signal });
  }
}
