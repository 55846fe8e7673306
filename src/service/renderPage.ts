/*
 * Wraps a title and a piece of HTML into a complete page. Only the title is escaped here; `html`
 * and `style` go in as they are, so callers have to escape any text they put into them.
 */
import { escapeHtml } from './escapeHtml';

/**
 * The `--zel-` variables come from the linked `tokens.css`; without it, colours, fonts and shadows
 * fall away. `all: unset` also removes the button's focus outline, which the `:focus-visible` rule
 * puts back. A page's own `style` follows this text and so wins where selectors weigh the same.
 */
const STYLE = `
  @font-face { font-family: "Hanken Grotesk Variable"; src: url(/login/font.woff2); font-weight: 100 900; }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; padding: 24px; box-sizing: border-box;
    background: var(--zel-color-desktop-background-neutral-soft-default);
    color: var(--zel-color-global-content-neutral-intense); font: var(--zel-font-text); }
  main { width: min(400px, 100%); box-sizing: border-box; padding: 32px 24px 24px; border-radius: 12px;
    background: var(--zel-color-desktop-background-neutral-moderate-default); box-shadow: var(--zel-shadow-soft); }
  h1 { font: var(--zel-font-heading); margin: 0 8px 4px; }
  p { margin: 0 8px 8px; color: var(--zel-color-global-content-neutral-moderate); }
  a { color: var(--zel-color-global-content-primary-intense); }
  form { margin-top: 24px; }
  button { all: unset; box-sizing: border-box; border-radius: 8px; cursor: pointer;
    transition: background var(--zel-duration-short); }
  button:hover { background: var(--zel-color-global-background-neutral-minimal-hover); }
  button:active { background: var(--zel-color-global-background-neutral-minimal-active); }
  :is(a, button):focus-visible { outline: var(--zel-focus-ring); outline-offset: 2px; }
`;

/** The frame of the service's own pages: one card in the app's tokens and font. */
export const renderPage = (title: string, html: string, style = '') => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="/login/tokens.css">
<style>${STYLE}${style}</style>
<main>${html}</main>
</html>`;
