let sprite: SVGSVGElement | undefined;
let waiting = '';

/** Adds a symbol to the page's sprite; from then on `<use href="#id">` draws it. */
export function registerSpriteSymbol(markup: string, symbolId: string): { dispose: () => void } {
  // The sets register hundreds at the start. All at once they take a fraction of the time, and the first frame has them.
  if (!waiting) queueMicrotask(drawWaiting);
  waiting += markup;
  return {
    dispose() {
      drawWaiting();
      document.getElementById(symbolId)?.remove();
    },
  };
}

function drawWaiting() {
  if (!sprite) {
    sprite = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
    sprite.setAttribute('aria-hidden', 'true');
    // Spares the start the styles of all symbols. None has a clip path or gradient, which this would switch off.
    sprite.style.display = 'none';
    document.body.prepend(sprite);
  }
  sprite.insertAdjacentHTML('beforeend', waiting);
  waiting = '';
}
