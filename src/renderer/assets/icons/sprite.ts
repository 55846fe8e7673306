let sprite: SVGSVGElement | undefined;

/** Adds a symbol to the page's sprite; from then on `<use href="#id">` draws it. */
export function registerSpriteSymbol(markup: string, symbolId: string): { dispose: () => void } {
  if (!sprite) {
    sprite = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
    sprite.setAttribute('aria-hidden', 'true');
    // Not display: none, which would switch off clip paths and gradients inside the symbols.
    sprite.style.cssText = 'position: absolute; width: 0; height: 0; overflow: hidden';
    document.body.prepend(sprite);
  }
  sprite.insertAdjacentHTML('beforeend', markup);
  const symbol = sprite.lastElementChild;
  if (symbol?.id !== symbolId) throw new Error(`The markup given for the icon ${symbolId} has another id`);
  return { dispose: () => symbol.remove() };
}
